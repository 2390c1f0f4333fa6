#pragma once

#include "engine/data/Json.h"
#include "tarnwick/main/profile/AvatarSelectDialog.h"
#include "tarnwick/main/profile/PlayerNameChangeDialog.h"
#include "tarnwick/main/profile/ShortProfileView.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// The local player's short profile, which also lets the player change their name and picture and get a
/// veteran medal. Its template is UI/ShortProfile.
class ShortProfileController : public Component {
    REFLECTED(ShortProfileController, Component)

  public:
    using PlayerRef = ShortProfileView::PlayerRef;
    using Store = ShortProfileView::Store;

    /// Throws ArgumentNullError if there is no player. The store may be null.
    void Show(const PlayerRef& player, const Store& store);

  protected:
    void WhenCreated() override;

  private:
    void OnNameClicked();
    void OnNameEntered();
    Task<> ChangeNameAsync(std::string name);

    void OnAvatarClicked();
    /// The picture is null if the player chose none.
    void OnAvatarSelected(const AssetRef<Texture>& picture);
    Task<> ChangeAvatarAsync(Bytes jpeg);

    Task<> OnVeteranMedalRequested();

    /// Shows a dialog while it waits, tells the player about a failure, and updates the profile.
    Task<> ChangeProfile(JsonMap request);

    Ref<ShortProfileView> _shortProfileView;
    Ref<PlayerNameChangeDialog> _nameChangeDialog;
    Ref<AvatarSelectDialog> _avatarSelectDialog;

    PlayerRef _player;
    Store _store;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
