#include "tarnwick/game/ui/chat/ChatView.h"

#include "engine/input/Input.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

using Voice::VoiceManager;

FIELDS(ChatView, _allButton, _teammatesButton, _closeButton, _contentText, _playerView, _ctColor, _trColor,
       _textColor, _field, _popupMenu)

void ChatView::WhenCreated() {
    _chat.SetUp(_contentText, _field, {.ct = _ctColor, .tr = _trColor, .text = _textColor});
    _allButton->Clicked().Add(this, &ChatView::SelectAll);
    _teammatesButton->Clicked().Add(this, &ChatView::SelectTeammates);
    _closeButton->SetAction(Action<>(this, &ChatView::Hide));
    _speakingListener = Action<const RoomPlayer&>(this, &ChatView::OnPlayerChanged);
    _muteListener =
        ChatManager::MuteChanged(this, [this](const RoomPlayer& player, bool) { OnPlayerChanged(player); });

    _rows.emplace(_playerView, 9);
    for (const Ref<ChatPlayerView>& row : _rows->Take(_rows->Capacity())) {
        row->SetClickHandler([this, row](const RoomPlayer& player) {
            _popupMenu->ShowFor(player, RectangleOf(*row->PopupPoint()).ScreenRect().Center(), false);
        });
    }
    _rows->Clear();
}

void ChatView::Show() {
    if (IsShown()) return;
    View::Show();
    if (!Input::WasTouchedLast()) _field->Focus();  // on touch screens, the keyboard would cover the messages
    Refresh();
    if (!ChatManager::HasInstance()) return;
    _chat.Listen();
    ChatManager::Instance()->AddMuteListener(_muteListener);
    VoiceManager::Instance()->AddPlayerStartedSpeaking(_speakingListener);
    VoiceManager::Instance()->AddPlayerStoppedSpeaking(_speakingListener);
}

/// After Enter has sent a line and left the field, the key that opens the chat returns to it.
void ChatView::EachFrame() {
    if (Input::WasPressed(Key::M) && UiUtils::IsReachable(*_field)) _field->Focus();
}

void ChatView::Hide() {
    if (!IsShown()) return;
    if (ChatManager::HasInstance()) {
        _chat.StopListening();
        ChatManager::Instance()->RemoveMuteListener(_muteListener);
        VoiceManager::Instance()->RemovePlayerStartedSpeaking(_speakingListener);
        VoiceManager::Instance()->RemovePlayerStoppedSpeaking(_speakingListener);
    }
    _rows->Clear();
    _chat.Clear();
    _popupMenu->Hide();
    View::Hide();
}

void ChatView::Select(bool isForAll) {
    _chat.SetForAll(isForAll);
    Refresh();
}

void ChatView::Refresh() {
    if (!IsShown()) return;
    // The button of the selected channel has no background.
    _allButton->TargetGraphic()->SetAlpha(_chat.IsForAll() ? 0 : 1);
    _teammatesButton->TargetGraphic()->SetAlpha(_chat.IsForAll() ? 1 : 0);
    _chat.Refresh();
    ListPlayers();
}

void ChatView::ListPlayers() {
    const RoomPlayers& all = RoomService::Players();
    const Team ownTeam = PlayerProps::GetTeam(RoomService::Client().LocalPlayer());
    _rows->Rewind();
    for (const Team team : _chat.IsForAll() ? std::vector{Team::Ct, Team::Tr} : std::vector{ownTeam}) {
        for (const RoomPlayer& player : PlayerProps::FilterByTeam(all, team, true)) {
            if (_rows->HasNext()) _rows->Next()->SetPlayer(player);
        }
    }
    _rows->HideRest();
}

void ChatView::OnPlayerChanged(const RoomPlayer& player) {
    for (const Ref<ChatPlayerView>& row : GetObject()->FindAllInDescendants<ChatPlayerView>()) {
        if (row->Player() == player) row->SetPlayer(player);
    }
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
