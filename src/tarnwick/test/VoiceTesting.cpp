#include "tarnwick/core/Log.h"
#include "tarnwick/game/voice/VoiceButton.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomOperations.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Test {

using Voice::VoiceManager;

/// The scene VoiceTest: just a button to speak to all others who have opened the same scene.
class VoiceTesting : public RoomBehavior {
    REFLECTED(VoiceTesting, RoomBehavior)

  protected:
    void WhenStarted() override {
        _voiceButton->Hide();  // until others can hear the player
        RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
        Realtime::Client& client = RoomService::Client();
        client.SetSendRate(15);
        client.SetSerializationRate(15);
        Detach(RoomOperations::ConnectUsingSettings(Name));
        _voiceButton->SetPressedHandler([] { VoiceManager::Instance()->StartSpeaking(); });
        _voiceButton->SetReleasedHandler([] { VoiceManager::Instance()->StopSpeaking(); });
    }
    void WhenDestroyed() override { RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this)); }

    void OnMasterServerConnected() override { RoomService::Client().JoinLobby(); }
    void OnLobbyJoined() override { RoomService::Client().JoinOrCreateRoom(Name, {.maxPlayers = 10}, {}); }
    void OnRoomJoined() override {
        Log::Of<VoiceTesting>().Debug("the room is joined");
        StartRoutine(SetupRoutine());
    }

  private:
    /// The game version and the room's name: only games with this scene meet.
    static constexpr const char* Name = "VoiceTest";

    Routine SetupRoutine() {
        Realtime::Client& client = RoomService::Client();
        client.SetMessageQueueRunning(false);
        // Resume even after an error: otherwise this client would receive no more room events.
        const std::shared_ptr<void> resume(nullptr, [&](void*) { client.SetMessageQueueRunning(true); });
        Game::PlayerProps::SetTeam(client.LocalPlayer(), Game::Team::Ct);
        Settings::AudioSettingsStore::Instance().Settings()->VoiceChat = true;  // this is not saved
        _pool = std::make_shared<NetworkObjectPool>();
        client.SetObjectPool(_pool.get());
        VoiceManager::Instance()->Initialize(*_pool);
        _voiceButton->Show();
        co_return;
    }

    Ref<Game::UI::Voice::VoiceButton> _voiceButton;
    std::shared_ptr<NetworkObjectPool> _pool;
};
FIELDS(VoiceTesting, _voiceButton)

}  // namespace Vornhelm::Tarnwick::Test
