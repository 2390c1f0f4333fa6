#pragma once

#include "tarnwick/level/Team.h"
#include "tarnwick/player/PlayerEventsListener.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/room/RoomCallbacks.h"

namespace Engine {
class Camera;
class Canvas;
}  // namespace Engine
namespace Vornhelm::Tarnwick::Game {
class SpawnPoint;
}
namespace Vornhelm::Tarnwick::Level {
class LevelDefinition;
}
namespace Vornhelm::Tarnwick::Inventory {
enum class WeaponId : std::uint8_t;
}
namespace Vornhelm::Tarnwick::Player {
class PlayerPrefabPool;
}

namespace Vornhelm::Tarnwick::Test {

/// The scene LevelTest: a player in a level, without menu, teams and match. He meets all others who have
/// opened the same scene. Other test scenes derive from it.
class LevelTesting : public RoomBehavior, public Player::PlayerEventsListener {
    REFLECTED(LevelTesting, RoomBehavior)

  public:
    /// Takes the player away, who then comes back somewhere else; without one it makes him.
    void SpawnPlayer();

  protected:
    using PlayerRef = Ref<Player::PlayerController>;

    const std::string& Version() const { return _version; }
    /// None between two lives.
    const PlayerRef& LocalPlayer() const { return _player; }
    const Ref<Camera>& MainCamera() const { return _mainCamera; }

    // --- What other scenes change ---

    /// Makes all that a match has around its players. The room's messages wait until their receivers are
    /// there.
    virtual Routine SetupRoutine();
    virtual void RegisterNetworkTypes(Player::PlayerPrefabPool& pool);
    virtual Routine PrepareSceneObjectsRoutine();
    virtual void OnSetupFinished();
    virtual void InstantiatePlayer(Game::Team team, const Game::SpawnPoint& spawnPoint);
    /// Gives the new player cameras and controls.
    virtual void OnLocalPlayerCreated(const PlayerRef& player);

    void OnLocalPlayerInstantiated(const PlayerRef& player) override { OnLocalPlayerCreated(player); }
    void OnLocalPlayerDestroyed(const PlayerRef& player) override;
    void OnRemotePlayerInstantiated(const PlayerRef& player) override;
    void OnMasterServerConnected() override;
    void OnLobbyJoined() override;
    void OnRoomJoined() override;
    void WhenStarted() override;
    /// Keys give him other weapons while the left Control key is held.
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    Routine LoadLevelRoutine();
    void GiveWeapon(Inventory::WeaponId weapon);
    /// The camera stands before a player who is seen from outside.
    void LookAt(const Transform& player);

    /// Its scene, arms and characters.
    AssetRef<Level::LevelDefinition> _level;
    Ref<Canvas> _canvas;
    /// No player of its own: it looks through the eyes of the last one who came in.
    bool _inspectorMode = false;
    Ref<Camera> _mainCamera, _fpsCamera;
    /// Only games of the same version meet; it also names the room.
    std::string _version;
    /// What a new player gets besides his knife; the second one is in his hand. None when not set.
    Inventory::WeaponId _primaryWeapon{}, _secondaryWeapon{};
    /// None: another one for each life.
    Game::Team _currentTeam = Game::Team::None;
    Player::ViewMode _viewMode = Player::ViewMode::FPS;
    uint8_t _maxTeamSize = 10;
    bool _weaponDropEnabled = false;

    PlayerRef _player;
    std::shared_ptr<Player::PlayerPrefabPool> _pool;
};

}  // namespace Vornhelm::Tarnwick::Test
