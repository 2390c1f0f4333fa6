#pragma once

#include <optional>

#include "engine/canvas/Button.h"
#include "tarnwick/game/ui/chat/ChatPlayerView.h"
#include "tarnwick/game/ui/chat/ChatText.h"
#include "tarnwick/game/ui/players/PlayerActionPopupMenu.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// Lets players write to each other, and choose whom they no longer want to read or hear.
class ChatView : public View {
    REFLECTED(ChatView, View)

  public:
    void Show() override;
    void Hide() override;
    /// Refreshes messages and players, after somebody has joined, left or changed teams. Does nothing while
    /// the view is hidden.
    void Refresh();
    ChatText& Text() { return _chat; }

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    void SelectAll() { Select(true); }
    void SelectTeammates() { Select(false); }
    void Select(bool isForAll);
    void ListPlayers();
    /// Called when a player starts or stops speaking, or is muted or unmuted.
    void OnPlayerChanged(const RoomPlayer& player);

    Ref<Button> _allButton, _teammatesButton;
    Ref<CloseButton> _closeButton;
    Ref<Label> _contentText;
    Ref<ChatPlayerView> _playerView;
    Color _ctColor, _trColor, _textColor;
    Ref<TextInput> _field;
    Ref<PlayerActionPopupMenu> _popupMenu;

    ChatText _chat;
    std::optional<ViewPool<ChatPlayerView>> _rows;
    ChatManager::MuteChanged _muteListener;
    Action<const RoomPlayer&> _speakingListener;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
