#pragma once

#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/main/profile/PlayerLevelView.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// A player's picture, id, name, badge and level.
class ShortProfileView : public View {
    REFLECTED(ShortProfileView, View)

  public:
    using PlayerRef = PlayerLevelView::PlayerRef;
    using Store = PlayerLevelView::Store;

    using View::Show;
    /// Fills the view. The player's picture follows once it is loaded.
    void Show(const PlayerRef& player, const Store& store, bool isOwnProfile);

    /// Whether the view shows the local player, who can tap on their name and picture to change them.
    bool IsOwnProfile() const { return _isOwnProfile; }

    void SetNameClicked(Action<> action) { _nameClicked = std::move(action); }
    void SetAvatarClicked(Action<> action) { _avatarClicked = std::move(action); }
    void SetVeteranMedalRequested(Action<> action) { _veteranMedalRequested = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    void ShowBadge();
    void OnAvatarPressed();
    void OnNamePressed();
    void OnVeteranMedalPressed();

    /// The objects of the picture and the name each have a button.
    Ref<RawImage> _avatarImage;
    Ref<Label> _idText;
    Ref<Label> _nameText;
    Ref<Image> _badgeImage;
    Ref<PlayerLevelView> _levelView;

    AvatarPicture _avatar;
    bool _isOwnProfile = false;
    Action<> _nameClicked, _avatarClicked, _veteranMedalRequested;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
