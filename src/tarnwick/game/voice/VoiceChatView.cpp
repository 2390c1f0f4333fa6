#include "tarnwick/game/voice/VoiceChatView.h"

#include "engine/input/Input.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/player/PlayerProps.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

FIELDS(VoiceChatView, _maxItemsCount, _image, _prefab, _ctColor, _trColor, _offNote)

void VoiceChatView::WhenCreated() {
    _rows.emplace(_prefab, _maxItemsCount);
    _image->SetEnabled(false);
}

void VoiceChatView::EachFrame() {
    // The button, which normally handles the key, is hidden.
    if (Input::WasPressed(Key::V) && !Tarnwick::Voice::VoiceManager::Instance()->IsEnabled())
        _offNote->Show();
}

void VoiceChatView::Refresh() {
    const OrderedSet<RoomPlayer>& speakers = Tarnwick::Voice::VoiceManager::Instance()->SpeakingPlayers();
    _image->SetEnabled(!speakers.IsEmpty());
    _rows->Rewind();
    for (const RoomPlayer& player : speakers) {
        if (!_rows->HasNext()) break;
        const Ref<TextView> row = _rows->Next();
        row->SetColor(PlayerProps::IsCt(player) ? _ctColor : _trColor);
        row->SetText(player->Name());
    }
    _rows->HideRest();
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice
