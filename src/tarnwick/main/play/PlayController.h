#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/main/friends/FriendsScrollView.h"
#include "tarnwick/main/inventory/MedalsController.h"
#include "tarnwick/main/play/GameModeDialog.h"
#include "tarnwick/main/play/MatchmakingHelper.h"
#include "tarnwick/main/profile/ShortProfileController.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Play {

/// The menu's first tab: the player, their friends, and the way into a match.
class PlayController : public TabController<PlayController> {
    REFLECTED(PlayController, TabController<PlayController>)

  public:
    /// Updates the list of friends.
    void Reload();
    /// Finds a match for the player alone, even if they are in a party. Tells the player about a failure.
    void FindMatch(const std::string& mode);

    void Init() override;

  protected:
    void OnOpen() override;
    void OnClose() override;
    void EachFrame() override;

  private:
    Routine MedalsRoutine();
    void ShowLocalProfile();
    void OnFriendChanged(const Skerrow::UserRef& user);
    Task<> TryFindMatch(std::string mode);
    Task<> SearchRoomAsync(std::string mode);

    Ref<Button> _playButton;
    Ref<Profile::ShortProfileController> _shortProfileController;
    Ref<Friends::FriendsScrollView> _friendsScrollView;
    /// Its text in the scene file is the format for the number of friends online, the total number, and the
    /// word for "online".
    Ref<Label> _inGameText;
    Ref<Button> _medalsButton;
    Ref<Button> _originCollectionButton;
    Ref<MatchmakingHelper> _matchmakingHelper;
    Ref<GameModeDialog> _gameModeDialog;

    std::string _inGameTextFormat;
    bool _isOutdated = false;  // the list of friends
    Ref<Inventory::MedalsController> _medalsController;
};

}  // namespace Vornhelm::Tarnwick::Main::Play
