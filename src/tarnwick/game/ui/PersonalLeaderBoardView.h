#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/TextView.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game {

class PlayerRowComparer;

class PersonalLeaderBoardPlayerView : public View {
    REFLECTED(PersonalLeaderBoardPlayerView, View)

  public:
    void Bind(const AssetRef<Sprite>& icon, const Color& color, int score, bool showsScore, bool isLeader);

  private:
    Ref<Image> _iconImage, _borderImage, _healthImage, _leaderImage;
    Ref<TextView> _scoreText;
};

/// The six best players of the match.
class PersonalLeaderBoardView : public View {
    REFLECTED(PersonalLeaderBoardView, View)

  public:
    /// Without a comparer, players are shown in the order of joining.
    void Refresh(bool showsScores, bool marksLeaders, const PlayerRowComparer* comparer);

  private:
    Color _trColor, _ctColor, _currentPlayerColor;
    AssetRef<Sprite> _deathIcon;
    Ref<PersonalLeaderBoardPlayerView> _playerViewPrefab;
    std::optional<ViewPool<PersonalLeaderBoardPlayerView>> _rows;
};

}  // namespace Vornhelm::Tarnwick::Game
