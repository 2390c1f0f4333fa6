#pragma once

#include <string>
#include <vector>

#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Hears what becomes of the videos that players watch for a reward.
class RewardedVideoListener {
  public:
    virtual ~RewardedVideoListener() = default;
    virtual void OnVideoShown() = 0;
    /// Watched to its end: it has earned the reward.
    virtual void OnVideoCompleted() = 0;
    virtual void OnVideoHidden() = 0;
    /// One is loaded and can be shown.
    virtual void OnVideoAvailable() = 0;
    /// It was touched, which changes nothing in the game.
    virtual void OnVideoOtherState() = 0;
};

/// The videos that players can watch for a reward. Whoever offers one initialises this at first, asks whether
/// one is ready, and fetches one when none is; how often a player may watch is up to him.
///
/// Only phones have such videos: elsewhere none is ever ready.
class VideoAdsManager : public Singleton<VideoAdsManager> {
    REFLECTED(VideoAdsManager, Singleton<VideoAdsManager>)

  public:
    using Listener = Ref<RewardedVideoListener>;

    /// Under which the videos' provider knows the game.
    static constexpr char PublisherId[] = "tarnwick";

    /// Has a video loaded.
    void Fetch();
    bool IsAvailable() const;
    void Show();

    /// Who is there already is not added again. One that is destroyed hears no more.
    void AddListener(const Listener& listener);
    void RemoveListener(const Listener& listener);

  protected:
    void SetUp() override;

  private:
    void OnAdDisplayEvent(const std::string& state, const std::string& tag);

    std::vector<Listener> _listeners;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
