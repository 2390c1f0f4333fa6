#include "tarnwick/test/LevelTesting.h"

#include <limits>

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/system/Device.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/effects/EffectsEmitters.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/level/AmbientSound.h"
#include "tarnwick/level/SpawnPointChooser.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/player/PlayerManager.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/ragdoll/RagdollManager.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomOperations.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/test/TestCharacaterInspector.h"
#include "tarnwick/weapons/WeaponController.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/WeaponryController.h"
#include "tarnwick/weapons/drop/WeaponDropManager.h"
#include "tarnwick/weapons/model/WeaponManager.h"

namespace Vornhelm::Tarnwick::Test {

FIELDS(LevelTesting, _level, _canvas, _inspectorMode, _mainCamera, _fpsCamera, _version, _primaryWeapon,
       _secondaryWeapon, _currentTeam, _viewMode, _maxTeamSize, _weaponDropEnabled)

void LevelTesting::WhenStarted() {
    StartRoutine(LoadLevelRoutine());
}

Routine LevelTesting::LoadLevelRoutine() {
    co_yield Scene::LoadInBackground(_level->GetSceneName());
    // Show a view of the level until there is a player.
    const Game::SpawnPoint place = Game::SpawnPointChooser().Choose(Game::Team::Ct);
    const Ref<Transform> eye = _mainCamera->GetTransform();
    eye->SetPosition(place.Position() + Vector3(0, 1.7f, 0));
    eye->LookAt({0, 1.7f, 0});

    RoomCallbackDispatch::Targets().Add(Ref<RoomCallbacks>(this));
    Realtime::Client& client = RoomService::Client();
    client.SetSendRate(15);
    client.SetSerializationRate(15);
    Device::Current().screen.targetFrameRate = Device::Current().screen.refreshRate;
    Detach(RoomOperations::ConnectUsingSettings(_version));
}

void LevelTesting::OnMasterServerConnected() {
    RoomService::Client().JoinLobby();
}

void LevelTesting::OnLobbyJoined() {
    RoomService::Client().JoinOrCreateRoom(_version, {.maxPlayers = uint8_t(2 * _maxTeamSize)}, {});
}

void LevelTesting::OnRoomJoined() {
    Journal::Info("in the room " + RoomService::CurrentRoom().name);
    StartRoutine(SetupRoutine());
}

Routine LevelTesting::SetupRoutine() {
    Realtime::Client& client = RoomService::Client();
    client.SetMessageQueueRunning(false);
    Effects::EffectsEmitters::Setup(_mainCamera);
    Main::Inventory::InventoryManager::InitializeInstance();
    const auto weapons = Inventory::WeaponManager::Instance();
    weapons->CreateDefault();
    weapons->SetFixedReserve(true);
    const Player::PlayerCharacters &ct = _level->GetCtCharacters(), &tr = _level->GetTrCharacters();
    Player::RagdollManager::Instance()->Initialize(ct, tr, _maxTeamSize, true);
    const auto players = Player::PlayerManager::Instance();
    players->Initialize(_level->GetCtArms(), ct, _level->GetTrArms(), tr, 2);
    Player::Hit::HitManager::Instance()->SetFriendlyFire(true);
    co_yield Controls::PlayerControls::RunTransformRoutine(_canvas->GetTransform());

    _pool = std::make_shared<Player::PlayerPrefabPool>();
    RegisterNetworkTypes(*_pool);
    client.SetObjectPool(_pool.get());
    players->AddPlayerListener(Ref<Player::PlayerEventsListener>(this));
    client.SetMessageQueueRunning(true);
    co_yield PrepareSceneObjectsRoutine();

    if (!_inspectorMode) SpawnPlayer();
    OnSetupFinished();
}

void LevelTesting::RegisterNetworkTypes(Player::PlayerPrefabPool& pool) {
    pool.RegisterPrefab<Inventory::WeaponDropManager>();
}

Routine LevelTesting::PrepareSceneObjectsRoutine() {
    if (!_weaponDropEnabled) co_return;
    co_yield Inventory::WeaponDropManager::PrepareDrops(
        Inventory::WeaponResources::LoadAllParametersInFolder());
}

void LevelTesting::OnSetupFinished() {
    Sound::AmbientSound::Play();
}

void LevelTesting::SpawnPlayer() {
    // Destroying the player spawns a new one.
    if (_player) return std::exchange(_player, nullptr)->DestroyPlayer();
    Game::Team team = _currentTeam;
    if (team == Game::Team::None) team = Random::Shared().Int(0, 2) ? Game::Team::Tr : Game::Team::Ct;
    InstantiatePlayer(team, Game::SpawnPointChooser().Choose(team));
}

void LevelTesting::InstantiatePlayer(Game::Team team, const Game::SpawnPoint& spawnPoint) {
    Player::PlayerManager::Instance()->InstantiateLocalPlayer(team, spawnPoint.Position(),
                                                              spawnPoint.Rotation(), 100, 100, true, false,
                                                              std::numeric_limits<float>::max());
}

void LevelTesting::OnLocalPlayerCreated(const PlayerRef& player) {
    _player = player;
    Controls::PlayerControls::Instance()->SetPlayer(player);
    const bool isFps = _viewMode == Player::ViewMode::FPS;
    if (isFps) {
        player->AttachMainCamera(_mainCamera);
        player->AttachFpsCamera(_fpsCamera);
    }
    for (const Inventory::WeaponId weapon : {_primaryWeapon, _secondaryWeapon}) {
        if (weapon != Inventory::WeaponId{}) GiveWeapon(weapon);
    }
    if (isFps) return player->SwitchToFpsView();
    player->SwitchToTpsView();
    LookAt(*player->CachedTransform());
}

void LevelTesting::GiveWeapon(Inventory::WeaponId weapon) {
    _player->WeaponryController()->SetWeaponById(weapon, Inventory::WeaponSetMode::SetAndTake);
}

void LevelTesting::EachFrame() {
    using enum Inventory::WeaponId;
    static constexpr std::pair<Key, Inventory::WeaponId> weapons[] = {
        {Key::C, M4},  {Key::V, M16},   {Key::B, AWM},    {Key::A, AKR}, {Key::S, AKR12},
        {Key::D, P90}, {Key::F, UMP45}, {Key::Q, SM1014}, {Key::W, G22}};
    if (!_player || !Input::IsHeld(Key::LeftControl)) return;
    for (const auto& [key, weapon] : weapons) {
        if (Input::WasPressed(key)) GiveWeapon(weapon);
    }
}

void LevelTesting::LookAt(const Transform& player) {
    const Ref<Transform> eye = _mainCamera->GetTransform();
    eye->SetPosition(player.Position() + 3 * player.Forward() + Vector3(0, 1.6f, 0));
    eye->LookAt(player.Position() + Vector3(0, 1, 0));
}

void LevelTesting::OnLocalPlayerDestroyed(const PlayerRef& player) {
    _player = nullptr;
    if (const auto controls = Controls::PlayerControls::Instance()) controls->SetPlayer(nullptr);
    if (RoomService::Client().InRoom()) SpawnPlayer();
}

void LevelTesting::OnRemotePlayerInstantiated(const PlayerRef& player) {
    if (!_inspectorMode) return;
    const auto inspector = Player::Test::TestCharacaterInspector::Instance();
    inspector->FpsCamera = _fpsCamera;
    inspector->MainCamera = _mainCamera;
    inspector->SetPlayer(player);
}

void LevelTesting::WhenDestroyed() {
    RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this));
    if (_pool) RoomService::Client().SetObjectPool(nullptr);
}

}  // namespace Vornhelm::Tarnwick::Test
