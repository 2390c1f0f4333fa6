#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Winners {

/// Shows the winning team and its best player.
class WinTeamView : public View {
    REFLECTED(WinTeamView, View)

  public:
    using View::Show;
    /// Without a best player, only the team is shown.
    void Show(Team team, const RoomPlayer& mvp, const std::string& mvpText);

  private:
    Ref<Label> _titleText;
    Ref<Image> _teamEmblemImage;
    AssetRef<Sprite> _trEmblem, _ctEmblem;

    Ref<Image> _mvpAvatar, _mvpAvatarBorderImage, _mvpBadgeImage, _mvpIcon;
    Ref<Label> _mvpText;
    Color _ctBorderColor, _trBorderColor;
};

/// The best players of a match.
class WinPlayersView : public View {
    REFLECTED(WinPlayersView, View)

  public:
    using View::Show;
    /// The second and third may be null. Throws ArgumentNullError if the first one is.
    void Show(const RoomPlayer& first, const RoomPlayer& second, const RoomPlayer& third);

  private:
    static void ShowPlace(const RoomPlayer& player, const Ref<SceneObject>& title, const Ref<Image>& avatar,
                          const Ref<Label>& name);

    Ref<Label> _titleText;

    Ref<Label> _firstPlaceText;
    Ref<Image> _firstPlaceAvatar, _firstPlaceAvatarBorderImage, _firstPlaceBadge;
    Color _ctBorderColor, _trBorderColor;

    Ref<SceneObject> _secondPlaceTitle, _thirdPlaceTitle;
    Ref<Label> _secondPlaceText, _thirdPlaceText;
    Ref<Image> _secondPlaceAvatar, _thirdPlaceAvatar;
};

/// Shows who has won a round or a match.
class WinnersView : public View {
    REFLECTED(WinnersView, View)

  public:
    /// Shows the winning team. Its best player may be null.
    void ShowWinTeam(Team team, const RoomPlayer& mvp, const std::string& mvpText);
    /// Shows the best players. The second and third may be null.
    void ShowWinPlayers(const RoomPlayer& first, const RoomPlayer& second, const RoomPlayer& third);
    void Hide() override;

  private:
    /// Sets the title, which says what the result means for the local player.
    void SetTitle(const char* term);
    void ApplyTeamColors(Team team);

    Ref<Image> _backgroundImage1, _backgroundImage2;
    Ref<Label> _titleText;
    Color _ctBackground1Color, _ctBackground2Color, _trBackground1Color, _trBackground2Color;
    Color _ctTitleColor, _trTitleColor;
    Ref<WinPlayersView> _winPlayers;
    Ref<WinTeamView> _winTeamView;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Winners
