#include <deque>

#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/sync/CharacterPlayer.h"
#include "tarnwick/test/LevelTesting.h"
#include "tarnwick/test/TestPlayerSync.h"

namespace Vornhelm::Tarnwick::Test {

/// The scene PlayerSyncTest: a player in a level, and five others who copy that player. They are in the room
/// like other players, but nobody controls them.
class PlayerSyncTesting : public LevelTesting {
    REFLECTED(PlayerSyncTesting, LevelTesting)

  protected:
    void OnSetupFinished() override {
        LevelTesting::OnSetupFinished();
        StartRoutine(FollowRoutine());
    }
    void EachFrame() override {
        LevelTesting::EachFrame();
        for (Follower& follower : _followers) follower.client.Update();
    }

  private:
    /// Joins the room and has a character there, which this game shows.
    struct Follower : Realtime::ObjectPool {
        Follower() { client.SetObjectPool(this); }
        Realtime::View* Instantiate(const std::string&, const Vector3&, const Quaternion&) override {
            return &views.emplace_back();
        }
        void Destroy(Realtime::View&) override {}

        std::deque<Realtime::View> views;
        Realtime::Client client;
    };

    Routine FollowRoutine() {
        const Realtime::Client& own = RoomService::Client();
        TestPlayerSync::Receivers receivers;
        for (Ref<Player::CharacterPlayer>& receiver : receivers) {
            Realtime::Client& client = _followers.emplace_back().client;
            client.settings = own.settings;
            client.ConnectUsingSettings(Version());
            while (!client.IsConnected()) co_yield Wait::Frame();
            client.JoinRoom(own.CurrentRoom()->name);
            while (!client.InRoom()) co_yield Wait::Frame();
            const std::string model = Player::PlayerManager::Instance()->GetRandomModelId(Game::Team::Tr);
            const Realtime::View& view = *client.Instantiate(model, Vector3::Zero, Quaternion::Identity);
            client.Call(view, "InstantiateViaServer", {100, 100, true, false, 0.0f}, true);
            while (!own.FindView(view.ViewId())) co_yield Wait::Frame();
            const auto* const shown = dynamic_cast<NetworkView*>(own.FindView(view.ViewId()));
            receiver = shown->GetComponent<Player::CharacterPlayer>();
        }
        while (!Player::PlayerManager::Instance()->LocalPlayer()) co_yield Wait::Frame();
        GetComponent<TestPlayerSync>()->SetPlayers(Player::PlayerManager::Instance()->LocalPlayer(),
                                                   receivers);
    }

    std::deque<Follower> _followers;
};
FIELDS(PlayerSyncTesting)

}  // namespace Vornhelm::Tarnwick::Test
