#include "engine/math/Random.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Scene.h"
#include "tarnwick/backend/client/engine/BrannicEngineApi.h"
#include "tarnwick/backend/rpc/RpcException.h"
#include "tarnwick/core/Awaiters.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick::Test {

/// The scene GameTest: a player, simulated if desired, who enters matches without the menu. After each match,
/// the next one begins.
class GameTesting : public Component {
    REFLECTED(GameTesting, Component)

  public:
    /// Signs in with this device's account.
    static Task<> Connect();
    Task<> StartGameAsync();

  protected:
    void WhenStarted() override { Detach(Run(Ref<GameTesting>(this))); }

  private:
    static Task<> Run(Ref<GameTesting> self);

    AssetRef<Game::GameMode> _gameMode;
    AssetRef<Level::LevelDefinition> _level;
    bool _simulatedInput = false;
    /// Whether the player counts as new. Searches only find rooms with the same value; None finds all.
    TriState _newcomer = TriState::False;
    /// Whether to use the application's version, not the one below. Only games with the same version meet.
    bool _useAppVersion = true;
    std::string _gameVersion;
    bool _connectBackend = false;
};
FIELDS(GameTesting, _gameMode, _level, _simulatedInput, _newcomer, _useAppVersion, _gameVersion,
       _connectBackend)

Task<> GameTesting::Run(Ref<GameTesting> self) {
    if (self->_connectBackend) co_await Connect();
    if (self) co_await self->StartGameAsync();
}

Task<> GameTesting::Connect() {
    using Brannic::BrannicClient;
    Journal::Info("a test player signs in");
    try {
        if (!BrannicClient::IsInitialized()) Brannic::BrannicEngineApi::Init();
        const AccountCredential account = AccountCredential::Load().value_or(AccountCredential());
        for (int triesLeft = 5; !BrannicClient::Instance()->IsConnected();) {
            try {
                co_await BrannicClient::Instance()->AuthenticateAsync(
                    std::make_shared<Brannic::TokenCredential>(account.LoginText()));
                break;
            } catch (const RpcSupport::RpcConnectionException&) {
                // in the menu, players see an error and can retry
                if (--triesLeft == 0) throw;
            }
            co_await Awaiters::Seconds(1);
        }
        // The service stores what the player earns in a match, and decides who may join it.
        const Ref<Skerrow> service = Skerrow::Instance();
        if (!service->IsConnected()) service->Connect();
        while (!service->Profile().IsLoaded()) co_await Awaiters::Seconds(0.1f);
        Journal::Info("a test player has signed in");
    } catch (...) {
        Log::Of<GameTesting>().Error(std::current_exception());
        throw;
    }
}

Task<> GameTesting::StartGameAsync() {
    static const Game::GameManager::ExitHandler again{
        [](bool, const std::optional<std::string>&) { Scene::Load("GameTest"); }};
    const std::string region = RegionCatalog::Regions().front()->Code();

    const auto player = Game::PlayerAttributes::CreateTest(_simulatedInput);
    const auto filter = std::make_shared<RoomSearchFilter>(_gameMode);
    filter->SetFirstFlag(true);
    filter->SetLevels({_level});
    filter->SetFlag(_newcomer);
    if (!_useAppVersion) filter->SetThirdText(_gameVersion);
    if (const Ref<Skerrow> service = Skerrow::Instance(); service && service->Profile().IsLoaded()) {
        // Prefer the account's id: two random ids may be equal, and such players cannot share a room.
        filter->SetLocalPlayer();
    } else {
        filter->SetFirstText(Format("{0}{1}", player.Uid(), Random::Shared().Int(0, 10'000)));
        filter->SetSecondText(player.Name());
    }
    co_await RoomClient::FindRoom(region, filter, nullptr, {});
    Journal::Info(player.Name() + " is in a room");
    Game::GameManager::StartGame(player, again);
}

}  // namespace Vornhelm::Tarnwick::Test
