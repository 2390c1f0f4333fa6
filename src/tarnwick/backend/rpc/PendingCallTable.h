#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <unordered_map>

#include "protocol/backend/Rpc.pb.h"

namespace Vornhelm::RpcSupport {

/// The responses that have arrived, but have not been taken by a caller yet.
class PendingCallTable {
  public:
    /// Adds the response, unless there is already one with its ID, and drops those whose lifetime is over.
    void Add(Protobuf::RpcResponse response, std::chrono::milliseconds lifetime);

    /// Removes and returns the response to a request. Waits for it up to the given time.
    std::optional<Protobuf::RpcResponse> Get(const std::string& requestId,
                                             std::chrono::milliseconds wait = {});

    int Count() const;

  private:
    using Clock = std::chrono::steady_clock;
    struct Entry {
        Protobuf::RpcResponse response;
        Clock::time_point expiry;
    };

    void RemoveExpired();

    mutable std::mutex _mutex;
    std::condition_variable _added;
    std::unordered_map<std::string, Entry> _entries;
};

}  // namespace Vornhelm::RpcSupport
