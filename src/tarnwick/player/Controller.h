#pragma once

#include "tarnwick/level/Team.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/room/NetworkBehavior.h"

namespace Vornhelm::Tarnwick::Player {

class BipedMap;

/// Base of the components that a player consists of: how he moves, aims, is hit, sounds. PlayerController
/// calls each of these operations on all of them, in their order on the object.
///
/// Players come from a pool, so one object lives many lives. Between two of them nothing can be asked: a
/// question without an answer raises InvalidOperationError.
///
/// Every override calls the base's operation first.
class Controller : public NetworkBehavior {
    REFLECTED(Controller, NetworkBehavior)

  public:
    // --- Once for each object, in this order ---

    /// Finds its neighbours and makes its own objects. Nobody else is ready yet.
    virtual void OnReset() {}
    /// The player got his character, then his arms.
    virtual void PrepareCharacterBipedMap(const Ref<Player::BipedMap>& map) {}
    virtual void PrepareArmsBipedMap(const Ref<Player::BipedMap>& map) {}

    // --- In each life, in this order ---

    /// Another model stands for him now: arms in first person, else the character. The view mode follows.
    virtual void OnBipedMapChanged(const Ref<Player::BipedMap>& map);
    /// ArgumentError for None.
    virtual void SetViewMode(Player::ViewMode viewMode);
    /// The life begins. The player is still hidden, and nobody knows yet whose he is.
    virtual void SetTeam(Game::Team team);
    /// He is there for all. On other players' screens this comes with his first snapshot.
    virtual void PostInitialize();
    virtual void OnReturnToPool();

    // --- In each frame, also between lives as long as the object is active ---

    virtual void OnFrame() {}
    /// After the animators have written their poses.
    virtual void OnLateFrame() {}

    // --- What all of them know ---

    Player::ViewMode ViewMode() const;
    bool IsFps() const { return ViewMode() == Player::ViewMode::FPS; }
    Ref<Player::BipedMap> BipedMap() const;
    Game::Team Team() const;
    bool HasTeam() const { return _team != Game::Team::None; }
    /// From PostInitialize on.
    bool IsInitialized() const { return _isInitialized; }
    const Tarnwick::RoomPlayer& RoomPlayer() const;
    /// His actor number in the room.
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
