#pragma once

namespace Vornhelm::RpcSupport {

class RpcEventTable;

/// An object that receives events from the server. Each group of events has an interface derived from this
/// one, with an operation for each event. A service implements it and registers the listener with the
/// connection. The operations run on the connection's event thread, one at a time.
class RpcEventListener {
  public:
    virtual ~RpcEventListener() = default;

    /// Returns the group's name and its events by name. Called at each registration.
    virtual RpcEventTable EventTable() = 0;
};

}  // namespace Vornhelm::RpcSupport
