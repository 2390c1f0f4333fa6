#include "tarnwick/main/inventory/VideoAdsManager.h"

#include <algorithm>

#include "engine/system/Device.h"
#include "engine/system/PlatformServices.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(VideoAdsManager)

namespace {

/// A state that the phone reports for a video, and the listener's method for it.
struct State {
    const char* name;
    void (RewardedVideoListener::*method)();
};
constexpr State States[] = {{"completed", &RewardedVideoListener::OnVideoCompleted},
                            {"hidden", &RewardedVideoListener::OnVideoHidden},
                            {"shown", &RewardedVideoListener::OnVideoShown},
                            {"available", &RewardedVideoListener::OnVideoAvailable},
                            {"clicked", &RewardedVideoListener::OnVideoOtherState}};

RewardedVideos& Videos() {
    return *PlatformServices::Current().rewardedVideos;
}

}  // namespace

void VideoAdsManager::SetUp() {
    if (!Device::Current().IsMobile()) return;
    Videos().Start(PublisherId, 0);
    Videos().Displayed.Add(this, &VideoAdsManager::OnAdDisplayEvent);
    Fetch();
}

void VideoAdsManager::Fetch() {
    if (Device::Current().IsMobile()) Videos().Fetch();
}

bool VideoAdsManager::IsAvailable() const {
    return Videos().IsReady();
}

void VideoAdsManager::Show() {
    Videos().Show();
}

void VideoAdsManager::AddListener(const Listener& listener) {
    if (std::ranges::find(_listeners, listener) == _listeners.end()) _listeners.push_back(listener);
}

void VideoAdsManager::RemoveListener(const Listener& listener) {
    std::erase(_listeners, listener);
}

void VideoAdsManager::OnAdDisplayEvent(const std::string& state, const std::string&) {
    std::erase_if(_listeners, [](const Listener& listener) { return !listener; });
    for (const State& known : States) {
        if (state != known.name) continue;
        // A listener may remove itself, or destroy its screen.
        for (const Listener& listener : std::vector(_listeners)) {
            if (listener) (listener.Get()->*known.method)();
        }
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
