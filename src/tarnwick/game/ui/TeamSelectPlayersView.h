#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::TeamSelect {

class TeamSelectPlayerView : public View {
    REFLECTED(TeamSelectPlayerView, View)

  public:
    void SetPlayer(const RoomPlayer& player);

  private:
    Ref<Image> _avatarImage;
    Ref<Label> _playerNameText;
};

/// The first five players of a team.
class TeamSelectPlayersView : public View {
    REFLECTED(TeamSelectPlayersView, View)

  public:
    void SetPlayers(const RoomPlayers& players);

  protected:
    void WhenCreated() override { _rows.emplace(_rowTemplate, 5); }

  private:
    Ref<TeamSelectPlayerView> _rowTemplate;
    std::optional<ViewPool<TeamSelectPlayerView>> _rows;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::TeamSelect
