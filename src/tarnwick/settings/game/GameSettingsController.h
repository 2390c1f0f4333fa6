#pragma once

#include "tarnwick/settings/SettingsTabController.h"
#include "tarnwick/settings/game/FieldOfViewTypeField.h"
#include "tarnwick/settings/game/SignOutButton.h"
#include "tarnwick/settings/region/RegionSelectField.h"

namespace Vornhelm::Tarnwick::Settings::Game {

/// The tab with the settings for finding and playing matches. It also lets the player sign out, and opens the
/// game's pages.
class GameSettingsController : public SettingsTabController<GameSettingsController> {
    REFLECTED(GameSettingsController, SettingsTabController<GameSettingsController>)

  public:
    void Init() override;
    void Revert() override;

    // --- The game's pages on social networks ---

    void OpenFacebook();
    void OpenVk();
    void OpenTwitter();

  protected:
    void ShowSettings() override;
    Routine SaveRoutine() override;

  private:
    void Show(const GameSettings& settings);
    /// Shows the button to sign out in the menu, and hides it in a match.
    void ShowSignOut();
    void SignOut();
    static Task<> SignOutAsync();

    Ref<RegionSelectField> _regionField;
    Ref<Toggle> _fpsCounterToggle;
    Ref<FieldOfViewTypeField> _fovTypeField;
    Ref<Toggle> _switchWeaponOnPickupToggle;
    Ref<SignOutButton> _signOutButton;
    Ref<Button> _facebookButton, _vkButton, _twitterButton;
};

}  // namespace Vornhelm::Tarnwick::Settings::Game
