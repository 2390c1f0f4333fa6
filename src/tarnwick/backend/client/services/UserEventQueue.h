#pragma once

#include <atomic>
#include <deque>
#include <thread>

#include "tarnwick/backend/client/core/ServiceBase.h"
#include "tarnwick/backend/client/remote/AnalyticsRemoteService.h"

namespace Vornhelm::Brannic {

/// Something that happened in the game, for the backend's usage statistics.
struct UserEvent {
    std::string Name;
    std::string Detail;
    std::int32_t Value = 0;
    bool Flag = true;
};

/// Collects user events and sends them in batches from a thread of its own. An event gets lost if it is added
/// outside a session, or if its batch cannot be sent.
class UserEventQueue : public ServiceSingleton<UserEventQueue> {
  public:
    explicit UserEventQueue(const std::shared_ptr<RpcSupport::RpcConnection>& connection);
    ~UserEventQueue() override;

    void Enqueue(std::string name, std::string detail, std::int32_t value) {
        Add({std::move(name), std::move(detail), value, true});
    }
    void EnqueueWithoutFlag(std::string name, std::string detail, std::int32_t value) {
        Add({std::move(name), std::move(detail), value, false});
    }
    std::int32_t Count() const {
        return _queue.Read([](const auto& events) { return std::int32_t(events.size()); });
    }

    /// From here on, events are accepted. They are sent after every service has loaded.
    void Load() override { _isRunning = true; }
    void RegisterListener() override;
    /// Events that are still waiting are sent in the next session.
    void Reset() override;
    void Release() override;

  private:
    void Add(UserEvent event);
    void SendLoop(std::stop_token stop);
    std::vector<UserEvent> TakeBatch();
    void Send(const std::vector<UserEvent>& batch) const;

    const AnalyticsRemoteService _analytics;
    std::atomic<bool> _isRunning = false;
    Guarded<std::deque<UserEvent>> _queue;

    std::mutex _threadMutex;  // held while the thread is started or stopped
    std::jthread _thread;
};

}  // namespace Vornhelm::Brannic
