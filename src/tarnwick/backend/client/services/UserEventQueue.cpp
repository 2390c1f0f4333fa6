#include "tarnwick/backend/client/services/UserEventQueue.h"

#include <algorithm>
#include <condition_variable>

#include "protocol/backend/Analytics.pb.h"
#include "tarnwick/backend/rpc/RpcConnection.h"
#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::Brannic {

using RpcSupport::RpcLog;

namespace {

constexpr std::chrono::milliseconds Pause{200};
constexpr size_t LargestBatch = 21;

}  // namespace

UserEventQueue::UserEventQueue(const std::shared_ptr<RpcSupport::RpcConnection>& connection)
    : ServiceSingleton(connection), _analytics(connection) {}

UserEventQueue::~UserEventQueue() {
    Reset();
}

void UserEventQueue::Release() {
    ServiceSingleton::Release();
    Reset();
}

void UserEventQueue::RegisterListener() {
    std::lock_guard lock(_threadMutex);
    if (_thread.joinable()) return;
    _thread = std::jthread([this](std::stop_token stop) { SendLoop(std::move(stop)); });
}

void UserEventQueue::Reset() {
    _isRunning = false;
    std::lock_guard lock(_threadMutex);
    _thread = {};  // stops it and waits for its end
}

void UserEventQueue::Add(UserEvent event) {
    if (!_isRunning) return;
    _queue.Change([&](auto& events) { events.push_back(std::move(event)); });
}

void UserEventQueue::SendLoop(std::stop_token stop) {
    std::mutex mutex;
    std::condition_variable_any never;
    while (true) {
        std::unique_lock lock(mutex);
        never.wait_for(lock, stop, Pause, [] { return false; });
        if (stop.stop_requested()) return;
        if (Connection()->State() != RpcSupport::RpcConnectionState::Connected) continue;
        if (const auto batch = TakeBatch(); !batch.empty()) Send(batch);
    }
}

std::vector<UserEvent> UserEventQueue::TakeBatch() {
    return _queue.Change([](auto& events) {
        const auto end = events.begin() + long(std::min(events.size(), LargestBatch));
        std::vector<UserEvent> batch(events.begin(), end);
        events.erase(events.begin(), end);
        return batch;
    });
}

void UserEventQueue::Send(const std::vector<UserEvent>& batch) const {
    std::vector<Protobuf::UserEvent> messages;
    for (const UserEvent& event : batch) {
        Protobuf::UserEvent& message = messages.emplace_back();
        message.set_category(event.Name);
        message.set_details(event.Detail);
        message.set_value(event.Value);
        message.set_flag4(event.Flag);
    }
    try {
        _analytics.Event(messages);
        RpcLog::Debug(std::to_string(batch.size()) + " user events sent");
    } catch (...) {
        RpcLog::Debug("user events are lost: " + Engine::Describe(std::current_exception()));
    }
}

}  // namespace Vornhelm::Brannic
