#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <string>
#include <unordered_map>

#include "protocol/backend/Rpc.pb.h"

namespace Vornhelm::RpcSupport {

/// The responses that have arrived and that no caller has taken yet.
class PendingCallTable {
  public:
    /// Keeps the response, unless one with its id is held already, and drops those whose lifetime is over.
    void Add(Protobuf::RpcResponse response, std::chrono::milliseconds lifetime);

    /// Takes the response to a request out, and waits for it up to that long.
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
