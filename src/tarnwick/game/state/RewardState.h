#pragma once

#include "tarnwick/game/state/MatchEndState.h"
#include "tarnwick/game/state/RewardMessage.h"

namespace Vornhelm::Brannic {
struct InventoryChange;
}
namespace Vornhelm::Tarnwick::Game::UI::Final {
class LevelUpView;
class RewardView;
}  // namespace Vornhelm::Tarnwick::Game::UI::Final

namespace Vornhelm::Tarnwick::Game::State {

/// The rewards for a new rank, or else for a good place and for the time played. Each client claims its own
/// player's rewards from the service and announces them to the others.
class RewardState : public MatchEndState {
  public:
    /// Rewards are for `gameDropMinPlayTime` seconds of play, and for the `goodGameDropPlaces` best players.
    RewardState(double duration, float gameDropMinPlayTime, int goodGameDropPlaces)
        : MatchEndState(duration),
          _gameDropMinPlayTime(gameDropMinPlayTime),
          _goodGameDropPlaces(goodGameDropPlaces) {}

    uint8_t Id() const override { return StateIds::Reward; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    /// Rewards that arrive later are no longer shown.
    void Leave() override;
    /// Stores whether the player has a good place: they may no longer be in the room when they claim rewards.
    void ReadResults();
    /// Claims the player's rewards: once, and only in public matches. Also called for players who never enter
    /// this state, because they were away or are taken out of the match early.
    void GrantRewards();

  private:
    using Kind = RewardMessage::Kind;

    std::vector<Kind> EarnedRewards() const;
    /// Static, because the claim may outlast the match.
    static Task<> RequestDropAsync(Kind kind);
    static void AnnounceReward(const Brannic::InventoryChange& change, Kind kind);

    bool IsLevelChanged() const;
    bool HasPlayedLongEnough() const;

    Ref<GameController> _controller;
    Ref<UI::Final::LevelUpView> _levelUpView;  // from the previous state
    Ref<UI::Final::RewardView> _rewardView;
    float _gameDropMinPlayTime;
    int _goodGameDropPlaces;
    int _levelAtBind = 0;
    bool _hasGoodPlace = false;
    bool _hasClaimedRewards = false;
};

}  // namespace Vornhelm::Tarnwick::Game::State
