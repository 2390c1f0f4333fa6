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

/// The scene LevelTest: a player in a level, without a menu or a match. Games that run it at the same time
/// meet. Other test scenes derive from this class.
class LevelTesting : public RoomBehavior, public Player::PlayerEventsListener {
    REFLECTED(LevelTesting, RoomBehavior)

  public:
    /// Removes the player, who then respawns. Without a player, spawns one.
    void SpawnPlayer();

  protected:
    using PlayerRef = Ref<Player::PlayerController>;

    const std::string& Version() const { return _version; }
    /// Null between two lives.
    const PlayerRef& LocalPlayer() const { return _player; }
    const Ref<Camera>& MainCamera() const { return _mainCamera; }

    // --- Steps that other scenes can override ---

    /// Creates everything that players depend on, and then the local player, if the scene has one. The room's
    /// messages are held back until their receivers exist.
    virtual Routine SetupRoutine();
    virtual void RegisterNetworkTypes(Player::PlayerPrefabPool& pool);
    virtual Routine PrepareSceneObjectsRoutine();
    virtual void OnSetupFinished();
    virtual void InstantiatePlayer(Game::Team team, const Game::SpawnPoint& spawnPoint);
    /// Gives the new player controls, a camera and weapons.
    virtual void OnLocalPlayerCreated(const PlayerRef& player);

    void OnLocalPlayerInstantiated(const PlayerRef& player) override { OnLocalPlayerCreated(player); }
    void OnLocalPlayerDestroyed(const PlayerRef& player) override;
    void OnRemotePlayerInstantiated(const PlayerRef& player) override;
    void OnMasterServerConnected() override;
    void OnLobbyJoined() override;
    void OnRoomJoined() override;
    void WhenStarted() override;
    /// While the left Control key is held, other keys give the player other weapons.
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    Routine LoadLevelRoutine();
    void GiveWeapon(Inventory::WeaponId weapon);
    /// Places the camera in front of a player who is seen from outside.
    void LookAt(const Transform& player);

    /// Provides the scene, the arms and the characters.
    AssetRef<Level::LevelDefinition> _level;
    Ref<Canvas> _canvas;
    /// Whether the scene has no player of its own, and shows the view of the remote player who spawned last.
    bool _inspectorMode = false;
    Ref<Camera> _mainCamera, _fpsCamera;
    /// Only games with the same version meet. It is also the room's name.
    std::string _version;
    /// The weapons that a new player gets in addition to the knife, with the second one in hand. None if not
    /// set.
    Inventory::WeaponId _primaryWeapon{}, _secondaryWeapon{};
    /// None selects a random team for each life.
    Game::Team _currentTeam = Game::Team::None;
    Player::ViewMode _viewMode = Player::ViewMode::FPS;
    uint8_t _maxTeamSize = 10;
    bool _weaponDropEnabled = false;

    PlayerRef _player;
    std::shared_ptr<Player::PlayerPrefabPool> _pool;
};

}  // namespace Vornhelm::Tarnwick::Test
