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

/// Players get something for a new level, or else for a good place and for the time they have played. Each
/// asks the service for what is his and tells all others what it was.
class RewardState : public MatchEndState {
  public:
    /// Who has played that many seconds gets something, and so many of the best players.
    RewardState(double duration, float gameDropMinPlayTime, int goodGameDropPlaces)
        : MatchEndState(duration),
          _gameDropMinPlayTime(gameDropMinPlayTime),
          _goodGameDropPlaces(goodGameDropPlaces) {}

    uint8_t Id() const override { return StateIds::Reward; }
    void Bind(const Ref<GameController>& controller) override;
    void Enter() override;
    /// What comes later is no longer shown.
    void Leave() override;
    /// Remembers what the room says of the decided match: he may have lost his place there when he claims.
    void ReadResults();
    /// Asks for what is his: once, and only in matches that anybody can join. Also for who never enters this
    /// state, because he was away or the master client says nothing any more.
    void GrantRewards();

  private:
    using Kind = RewardMessage::Kind;

    std::vector<Kind> EarnedRewards() const;
    /// Goes on when the state is left: what was asked for is still announced.
    static Task<> RequestDropAsync(Kind kind);
    static void AnnounceReward(const Brannic::InventoryChange& change, Kind kind);

    bool IsLevelChanged() const;
    bool HasPlayedLongEnough() const;

    Ref<GameController> _controller;
    Ref<UI::Final::LevelUpView> _levelUpView;  // of the state before
    Ref<UI::Final::RewardView> _rewardView;
    float _gameDropMinPlayTime;
    int _goodGameDropPlaces;
    int _levelAtBind = 0;
    bool _hasGoodPlace = false;
    bool _hasAsked = false;
};

}  // namespace Vornhelm::Tarnwick::Game::State
