#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "tarnwick/inventory/InventoryItemId.h"
#include "tarnwick/main/AvatarPicture.h"
#include "tarnwick/main/friends/FriendActionPopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

/// A slot in a party: empty, or taken by a player who has joined or is invited. Tapping it opens a menu of
/// actions for that player.
class LobbyMemberView : public View, public PointerClickListener {
    REFLECTED(LobbyMemberView, View)

  public:
    using UserRef = Friends::UserRef;

    /// Null while the slot is empty.
    const UserRef& Member() const { return _member; }
    void SetMember(const UserRef& member, Inventory::InventoryItemId badgeId, bool isLeader, bool isJoined);
    void Clear();

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void WhenCreated() override;

  private:
    void ShowBadge(Inventory::InventoryItemId id);

    Ref<RawImage> _avatarImage;
    Ref<Image> _lobbyLeaderGlowImage;
    Ref<Label> _nameText;
    Color _waitAvatarColor, _waitNameColor;  // for players who have not joined yet
    Ref<Image> _badgeImage;
    Ref<Friends::FriendActionPopupMenu> _lobbyMemberPopup;

    AvatarPicture _avatar;
    Color _avatarColor, _nameColor;  // for players who have joined
    UserRef _member;
};

}  // namespace Vornhelm::Tarnwick::Main::Lobby
