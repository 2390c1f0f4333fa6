#include "tarnwick/player/PlayerManager.h"

#include "engine/drawing/Material.h"
#include "engine/runtime/Journal.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/player/PlayerAssets.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerEventsListener.h"
#include "tarnwick/player/PlayerModelFactory.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/sync/NetworkController.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/settings/VideoSettingsStore.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(PlayerManager)

using Settings::VideoSettingsStore;

PlayerManager::PlayerManager() = default;
PlayerManager::~PlayerManager() = default;

// --- Set-up ---

void PlayerManager::Initialize(const std::string& ctArms, const PlayerCharacters& ctCharacters,
                               const std::string& trArms, const PlayerCharacters& trCharacters,
                               int poolSize) {
    if (_prototype) throw InvalidOperationError("the players have already been created");
    _prototype = PlayerAssets::LoadPlayerPrototype();
    _ctFactory = std::make_unique<PlayerModelFactory>(_prototype, ctArms, ctCharacters, poolSize);
    _trFactory = std::make_unique<PlayerModelFactory>(_prototype, trArms, trCharacters, poolSize);
    VideoSettingsStore::Instance().AddModelLodChanged({this, &PlayerManager::OnModelLodChanged});
    VideoSettingsStore::Instance().AddQualityLevelChanged({this, &PlayerManager::OnQualityLevelChanged});
}

void PlayerManager::WhenDestroyed() {
    LazySingleton::WhenDestroyed();
    if (!_ctFactory) return;
    VideoSettingsStore::Instance().RemoveModelLodChanged({this, &PlayerManager::OnModelLodChanged});
    VideoSettingsStore::Instance().RemoveQualityLevelChanged({this, &PlayerManager::OnQualityLevelChanged});
}

void PlayerManager::OnModelLodChanged() {
    _ctFactory->ApplyMaximumLodLevel();
    _trFactory->ApplyMaximumLodLevel();
}
void PlayerManager::OnQualityLevelChanged() {
    _ctFactory->Reconfigure();
    _trFactory->Reconfigure();
}

void PlayerManager::AddPlayerListener(const Ref<PlayerEventsListener>& listener) {
    _listeners.Add(listener);
}

void PlayerManager::Notify(void (PlayerEventsListener::*event)(const Ref<PlayerController>&),
                           const Ref<PlayerController>& player) {
    for (const auto& listener : _listeners) {
        if (listener) Guard("a player listener", [&] { ((*listener).*event)(player); });
    }
}

// --- The local player ---

void PlayerManager::InstantiateLocalPlayer(Game::Team team, const Vector3& position,
                                           const Quaternion& rotation, int32_t health, int32_t armor,
                                           bool hasHelmet, bool isUntouchable, float untouchableDuration) {
    if (_localPlayer) throw InvalidOperationError("the player is still in the match");
    Realtime::Client& client = RoomService::Client();
    const RoomPlayer& roomPlayer = client.LocalPlayer();
    // A life can only start while the player is dead.
    PlayerPropertyKeys::SetHealth(roomPlayer, 0);
    PlayerPropertyKeys::SetArmor(roomPlayer, 0);
    PlayerPropertyKeys::SetHelmet(roomPlayer, false);
    PlayerPropertyKeys::SetUntouchable(roomPlayer, false);

    const std::string id = GetRandomModelId(team);
    auto* const view = dynamic_cast<NetworkView*>(client.Instantiate(id, position, rotation));
    if (!view) throw InvalidOperationError("the player '" + id + "' could not be instantiated");
    ComponentExtensions::GetRequiredComponent<PlayerController>(Ref<Component>(view))
        ->Instantiate(health, armor, hasHelmet, isUntouchable, untouchableDuration);
}

void PlayerManager::OnLocalInstantiateEvent(const Ref<PlayerController>& player) {
    const Log& log = Log::Of<PlayerManager>();
    if (!player->IsLocal()) return log.Error(player->Name() + " is not the local player");
    if (player == _localPlayer) return log.Error(player->Name() + " has started a life twice");
    if (_localPlayer) _localPlayer->DestroyPlayer();
    _localPlayer = player;
    const int32_t viewId = player->NetworkView()->ViewId();
    // After a reconnect, the server reports the last spawn again.
    if (_lastLocalViewId == viewId) return player->Die();
    _lastLocalViewId = viewId;
    Notify(&PlayerEventsListener::OnLocalPlayerInstantiated, player);
}

void PlayerManager::OnLocalDestroyEvent(const Ref<PlayerController>& player) {
    if (player != _localPlayer) return;
    _localPlayer = nullptr;
    Notify(&PlayerEventsListener::OnLocalPlayerDestroyed, player);
}

// --- The other players ---

Ref<PlayerController> PlayerManager::FindPlayer(int32_t id) const {
    const auto* const player = _players.Find(id);
    return player ? *player : nullptr;
}

bool PlayerManager::CouldBeNear(const Realtime::MessageInfo& call, const Vector3& place,
                                float distance) const {
    constexpr float fastestRun = 6;   // metres per second
    constexpr double latestCall = 1;  // seconds: a lost call is sent again, and the player has moved on
    const Ref<PlayerController> player = FindPlayer(call.senderActorNumber);
    if (!player || call.isReplayed) return true;
    const double seen = player->GetComponent<NetworkController>()->LastSerializeTime();
    const double since = RoomService::Client().ServerTime() - std::min(call.Time() - latestCall, seen);
    const Vector3 offset = player->CachedTransform()->Position() - place;
    return Vector3(offset.x, 0, offset.z).Length() <= distance + fastestRun * std::max(float(since), 0.0f);
}

void PlayerManager::OnRemoteInstantiateEvent(const Ref<PlayerController>& player) {
    // A player who has respawned must not be seen twice.
    const Ref<PlayerController> former = FindPlayer(player->PlayerId());
    if (former && former != player) former->SetCharacterVisible(false);
    _players.Set(player->PlayerId(), player);
    Notify(&PlayerEventsListener::OnRemotePlayerInstantiated, player);
}
void PlayerManager::OnRemoteDestroyEvent(const Ref<PlayerController>& player, int32_t id) {
    // The player may already have respawned.
    if (FindPlayer(id) == player) _players.Remove(id);
    Notify(&PlayerEventsListener::OnRemotePlayerDestroyed, player);
}

// --- Models ---

PlayerModelFactory& PlayerManager::GetModelFactory(Game::Team team) {
    const auto& factory = team == Game::Team::Ct ? _ctFactory : _trFactory;
    if (team == Game::Team::None || !factory)
        throw InvalidOperationError("no factory creates players of this team");
    return *factory;
}

std::vector<std::string> PlayerManager::GetModelIds() {
    std::vector<std::string> ids;
    for (const Game::Team team : {Game::Team::Tr, Game::Team::Ct}) {
        for (const std::string& skin : GetModelFactory(team).SkinNames()) {
            ids.push_back(PlayerAssets::MakeModelId(team, skin));
        }
    }
    return ids;
}
std::string PlayerManager::GetRandomModelId(Game::Team team) {
    return PlayerAssets::MakeModelId(team, GetModelFactory(team).PickSkin());
}

AssetRef<Engine::Material> PlayerManager::GetUntouchableMaterial(
    const AssetRef<Engine::Material>& character, const AssetRef<Engine::Material>& reference) {
    if (const auto* const present = _untouchableMaterials.Find(character)) return *present;
    const AssetRef<Engine::Material> material = reference->Copy();
    material->SetMainTexture(character->MainTexture());
    return _untouchableMaterials.Add(character, material);
}

Ref<SceneObject> PlayerManager::GetFromPool(const std::string& modelId, const Vector3& position,
                                            const Quaternion& rotation) {
    const PlayerAssets::Model model = PlayerAssets::ParseModelId(modelId);
    const auto player = GetModelFactory(model.team).GetFromPool(model.skin);
    const auto object = player->GetObject();
    object->SetName(modelId);
    object->SetActive(true);
    object->GetTransform()->SetPosition(position);
    object->GetTransform()->SetRotation(rotation);
    player->Initialize(model.team);
    return object;
}

void PlayerManager::ReturnToPool(const Ref<SceneObject>& object) {
    const auto player = object->GetComponent<PlayerController>();
    if (!player) return Log::Of<PlayerManager>().Error(object->Name() + " is not a player");
    const PlayerAssets::Model model = PlayerAssets::ParseModelId(object->Name());
    player->OnReturnToPool();
    object->SetActive(false);
    GetModelFactory(model.team).ReturnToPool(player);
}

PlayerPrefabPool::PlayerPrefabPool() {
    const auto players = PlayerManager::Instance();
    for (const std::string& id : players->GetModelIds()) {
        RoomService::PrefabCache().Set(id, players->PlayerPrototype()->GetObject());
        _modelIds.Add(id);
    }
}

Ref<SceneObject> PlayerPrefabPool::InstantiateObject(const std::string& name, const Vector3& position,
                                                     const Quaternion& rotation) {
    return _modelIds.Contains(name) ? PlayerManager::Instance()->GetFromPool(name, position, rotation)
                                    : NetworkObjectPool::InstantiateObject(name, position, rotation);
}

void PlayerPrefabPool::DestroyObject(const Ref<SceneObject>& object) {
    if (_modelIds.Contains(object->Name())) {
        PlayerManager::Instance()->ReturnToPool(object);
    } else {
        NetworkObjectPool::DestroyObject(object);
    }
}

}  // namespace Vornhelm::Tarnwick::Player
