#pragma once

#include <string>
#include <vector>

#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Is notified about the videos that players watch for a reward.
class RewardedVideoListener {
  public:
    virtual ~RewardedVideoListener() = default;
    virtual void OnVideoShown() = 0;
    /// Called when a video was watched to its end, which earns the reward.
    virtual void OnVideoCompleted() = 0;
    virtual void OnVideoHidden() = 0;
    /// Called when a video is loaded and can be shown.
    virtual void OnVideoAvailable() = 0;
    /// Called when a video was clicked, which has no effect on the game.
    virtual void OnVideoOtherState() = 0;
};

/// The videos that players can watch for a reward. No screen offers any today. A screen that offers them has
/// to initialise this first, then ask whether a video is ready, and fetch one if not. It also has to decide
/// how often a player may watch.
///
/// Only phones and tablets have such videos. Elsewhere, none is ever ready.
class VideoAdsManager : public Singleton<VideoAdsManager> {
    REFLECTED(VideoAdsManager, Singleton<VideoAdsManager>)

  public:
    using Listener = Ref<RewardedVideoListener>;

    /// The id under which the provider of the videos knows the game.
    static constexpr char PublisherId[] = "tarnwick";

    /// Starts loading a video.
    void Fetch();
    bool IsAvailable() const;
    void Show();

    /// Adds a listener, unless it was added before. One that has been destroyed is no longer notified.
    void AddListener(const Listener& listener);
    void RemoveListener(const Listener& listener);

  protected:
    void SetUp() override;

  private:
    void OnAdDisplayEvent(const std::string& state, const std::string& tag);

    std::vector<Listener> _listeners;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
