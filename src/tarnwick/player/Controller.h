#pragma once

#include "tarnwick/level/Team.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Player {

class BipedMap;

/// Base of the components that a player consists of: movement, aim, hits, sounds. PlayerController calls each
/// virtual method below on all of them, in their order on the object.
///
/// Player objects are pooled, so one object lives many lives. Between two lives it has no view mode, model,
/// team or owner, and the accessors for these throw InvalidOperationError.
///
/// Every override calls the base method first.
class Controller : public NetworkBehavior {
    REFLECTED(Controller, NetworkBehavior)

  public:
    // --- Once for each object, in this order ---

    /// Finds the components that it needs and creates its own objects. The other components are not ready
    /// yet.
    virtual void OnReset() {}
    /// Each is called when its model has been added to the player.
    virtual void PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {}
    virtual void PrepareArmsBipedMap(const Ref<Player::BipedMap>& map) {}

    // --- In each life, in this order; the first two again when the view changes ---

    /// Called when a different model comes to represent the player: the arms in first person, otherwise the
    /// character. SetViewMode follows.
    virtual void OnBipedMapChanged(const Ref<Player::BipedMap>& map);
    /// Throws ArgumentError for None.
    virtual void SetViewMode(Player::ViewMode viewMode);
    /// Called when a life begins. The player is still hidden, and RoomPlayer is not known yet.
    virtual void SetTeam(Game::Team team);
    /// Called when the player appears. On other clients, this happens with the player's first snapshot.
    virtual void PostInitialize();
    virtual void OnReturnToPool();

    // --- Each frame while the object is active ---

    virtual void OnFrame() {}
    /// Called after the animators have written their poses.
    virtual void OnLateFrame() {}

    // --- State that every component knows ---

    Player::ViewMode ViewMode() const;
    bool IsFps() const { return ViewMode() == Player::ViewMode::FPS; }
    Ref<Player::BipedMap> BipedMap() const;
    Game::Team Team() const;
    bool HasTeam() const { return _team != Game::Team::None; }
    /// True from PostInitialize until the player returns to the pool.
    bool IsInitialized() const { return _isInitialized; }
    const Tarnwick::RoomPlayer& RoomPlayer() const;
    /// The player's actor number in the room.
    int32_t PlayerId() const { return RoomPlayer()->ActorNumber(); }
    Ref<Transform> CachedTransform() const { return GetTransform(); }

  private:
    Player::ViewMode _viewMode = Player::ViewMode::None;
    Game::Team _team = Game::Team::None;
    Ref<Player::BipedMap> _bipedMap;
    Tarnwick::RoomPlayer _roomPlayer;
    bool _isInitialized = false;
};

}  // namespace Vornhelm::Tarnwick::Player
