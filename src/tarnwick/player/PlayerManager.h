#pragma once

#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/player/PlayerCharacters.h"
#include "tarnwick/room/NetworkObjectPool.h"

namespace Engine {
class Material;
}

namespace Vornhelm::Tarnwick::Player {

class PlayerController;
class PlayerEventsListener;
class PlayerModelFactory;

/// Creates and finds all players of a match, and notifies listeners when they spawn and are removed. It is
/// destroyed with the match's scene.
class PlayerManager : public LazySingleton<PlayerManager> {
    REFLECTED(PlayerManager, LazySingleton<PlayerManager>)

  public:
    PlayerManager();
    ~PlayerManager() override;

    // --- Set-up ---

    /// Called once per match, with the values from the level's definition. Half the room's capacity is a good
    /// pool size.
    void Initialize(const std::string& ctArms, const PlayerCharacters& ctCharacters,
                    const std::string& trArms, const PlayerCharacters& trCharacters, int poolSize);
    /// Listeners stay until the scene ends. One that throws does not stop the others.
    void AddPlayerListener(const Ref<PlayerEventsListener>& listener);

    /// Whether spawns are limited to 100 health and 10 s of protection, as they are in matches. Developers'
    /// scenes may switch that off.
    bool AreSpawnsLimited() const { return _areSpawnsLimited; }
    void SetSpawnsLimited(bool areLimited) { _areSpawnsLimited = areLimited; }

    // --- The local player ---

    /// Spawns the local player on all clients; listeners are notified once the server has confirmed it.
    /// Throws InvalidOperationError while the object of the previous life exists: destroy it first.
    /// `untouchableDuration` is in seconds.
    void InstantiateLocalPlayer(Game::Team team, const Vector3& position, const Quaternion& rotation,
                                int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                                float untouchableDuration);
    /// Null between lives.
    const Ref<PlayerController>& LocalPlayer() const { return _localPlayer; }

    // --- The other players, by actor number. The local player is never among them. ---

    /// Returns null if the player has no object in the match. Dead players keep theirs until their own client
    /// removes it.
    Ref<PlayerController> FindPlayer(int32_t id) const;
    bool ContainsPlayer(int32_t id) const { return bool(FindPlayer(id)); }
    /// Whether the sender of a call could have been within `distance` of a place, ignoring height, as far as
    /// this client knows: it sees players where they were a moment ago, or longer ago if their connection is
    /// bad. True for senders whom FindPlayer does not find, and for replayed calls.
    bool CouldBeNear(const Realtime::MessageInfo& call, const Vector3& place, float distance) const;

    // --- For the components and the pool of players ---

    const Ref<PlayerController>& PlayerPrototype() const { return _prototype; }
    /// Throws InvalidOperationError for Team::None.
    PlayerModelFactory& GetModelFactory(Game::Team team);
    /// Returns all names under which players are instantiated, the raiders' first.
    std::vector<std::string> GetModelIds();
    std::string GetRandomModelId(Game::Team team);
    /// Returns the material of a character under spawn protection, shared by all players with the same
    /// `character` material.
    AssetRef<Engine::Material> GetUntouchableMaterial(const AssetRef<Engine::Material>& character,
                                                      const AssetRef<Engine::Material>& reference);
    Ref<SceneObject> GetFromPool(const std::string& modelId, const Vector3& position,
                                 const Quaternion& rotation);
    void ReturnToPool(const Ref<SceneObject>& player);

    /// Called by PlayerController, to notify the listeners.
    void OnLocalInstantiateEvent(const Ref<PlayerController>& player);
    void OnRemoteInstantiateEvent(const Ref<PlayerController>& player);
    void OnLocalDestroyEvent(const Ref<PlayerController>& player);
    void OnRemoteDestroyEvent(const Ref<PlayerController>& player, int32_t id);

  protected:
    void WhenDestroyed() override;

  private:
    void Notify(void (PlayerEventsListener::*event)(const Ref<PlayerController>&),
                const Ref<PlayerController>& player);
    void OnModelLodChanged();
    void OnQualityLevelChanged();

    Ref<PlayerController> _prototype;
    std::unique_ptr<PlayerModelFactory> _ctFactory, _trFactory;
    OrderedSet<Ref<PlayerEventsListener>> _listeners;
    Ref<PlayerController> _localPlayer;
    int32_t _lastLocalViewId = 0;
    OrderedMap<int32_t, Ref<PlayerController>> _players;  // the others, by actor number
    OrderedMap<AssetRef<Engine::Material>, AssetRef<Engine::Material>> _untouchableMaterials;
    bool _areSpawnsLimited = true;
};

/// The match's pool of networked objects: players by the names of their models, and everything else that is
/// registered in it. Create it after PlayerManager::Initialize and pass it to the room service.
class PlayerPrefabPool : public NetworkObjectPool {
  public:
    PlayerPrefabPool();

    Ref<SceneObject> InstantiateObject(const std::string& name, const Vector3& position,
                                       const Quaternion& rotation) override;
    void DestroyObject(const Ref<SceneObject>& object) override;

  private:
    OrderedSet<std::string> _modelIds;
};

}  // namespace Vornhelm::Tarnwick::Player
