#include "tarnwick/backend/rpc/PendingCallTable.h"

#include <thread>

#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::RpcSupport {

void PendingCallTable::Add(Protobuf::RpcResponse response, std::chrono::milliseconds lifetime) {
    {
        std::lock_guard lock(_mutex);
        std::string id = response.id();
        _entries.try_emplace(std::move(id), Entry{std::move(response), Clock::now() + lifetime});
        RemoveExpired();
    }
    _added.notify_all();
}

void PendingCallTable::RemoveExpired() {
    const auto now = Clock::now();
    std::erase_if(_entries, [now](const auto& entry) {
        if (entry.second.expiry >= now) return false;
        if (RpcLog::DebugEnabled) RpcLog::Debug("no caller took the response to " + entry.first);
        return true;
    });
}

std::optional<Protobuf::RpcResponse> PendingCallTable::Get(const std::string& requestId,
                                                           std::chrono::milliseconds wait) {
    // Stay awake for a moment: a nearby server answers faster than a thread can fall asleep and wake up
    // again.
    const auto awake = Clock::now() + std::min<Clock::duration>(wait, std::chrono::microseconds(50));
    std::unique_lock lock(_mutex);
    while (!_entries.contains(requestId) && Clock::now() < awake) {
        lock.unlock();
        std::this_thread::yield();
        lock.lock();
    }
    _added.wait_for(lock, wait, [&] { return _entries.contains(requestId); });
    const auto entry = _entries.find(requestId);
    if (entry == _entries.end()) return std::nullopt;
    std::optional<Protobuf::RpcResponse> response = std::move(entry->second.response);
    _entries.erase(entry);
    return response;
}

int PendingCallTable::Count() const {
    std::lock_guard lock(_mutex);
    return int(_entries.size());
}

}  // namespace Vornhelm::RpcSupport
