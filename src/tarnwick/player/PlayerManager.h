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

/// All players of a match: it makes them, finds them, and tells who comes and goes. It goes with
/// the match's scene.
class PlayerManager : public LazySingleton<PlayerManager> {
    REFLECTED(PlayerManager, LazySingleton<PlayerManager>)

  public:
    PlayerManager();
    ~PlayerManager() override;

    // --- Set-up ---

    /// Once in a match, with what the level's definition says; half the room's places are a good
    /// size for the pool.
    void Initialize(const std::string& ctArms, const PlayerCharacters& ctCharacters,
                    const std::string& trArms, const PlayerCharacters& trCharacters, int poolSize);
    /// Until the scene ends. A listener that raises keeps the others from nothing.
    void AddPlayerListener(const Ref<PlayerEventsListener>& listener);

    /// In matches nobody begins a life with more than 100 health or 10 s of protection. Developers' scenes
    /// may switch that off.
    bool LimitsSpawns() const { return _limitsSpawns; }
    void SetLimitsSpawns(bool limits) { _limitsSpawns = limits; }

    // --- The own player ---

    /// Begins his life on all clients; the listeners hear of it when the server has confirmed it. Error while
    /// he has one: the old player is to be destroyed first. The protection lasts so many seconds.
    void InstantiateLocalPlayer(Game::Team team, const Vector3& position, const Quaternion& rotation,
                                int32_t health, int32_t armor, bool hasHelmet, bool isUntouchable,
                                float untouchableDuration);
    /// Empty between his lives.
    const Ref<PlayerController>& LocalPlayer() const { return _localPlayer; }

    // --- The other players, by actor number. The own player is never found here. ---

    /// Empty for those who have no life now.
    Ref<PlayerController> FindPlayer(int32_t id) const;
    bool ContainsPlayer(int32_t id) const { return bool(FindPlayer(id)); }
    /// Whether the sender of a call can have stood within that distance of a place, as far as this client
    /// knows: it sees him where he was a moment ago, or longer ago when his connection is bad. True for who
    /// is not seen now, and for replayed calls.
    bool CouldBeNear(const Realtime::MessageInfo& call, const Vector3& place, float distance) const;

    // --- For the players' own code ---

    const Ref<PlayerController>& PlayerPrototype() const { return _prototype; }
    /// InvalidOperationError for no team.
    PlayerModelFactory& GetModelFactory(Game::Team team);
    /// All names under which players are instantiated, those of the raiders first.
    std::vector<std::string> GetModelIds();
    std::string GetRandomModelId(Game::Team team);
    /// The look of a character that nothing can hurt; one for all players with this material.
    AssetRef<Engine::Material> GetUntouchableMaterial(const AssetRef<Engine::Material>& character,
                                                      const AssetRef<Engine::Material>& reference);
    Ref<SceneObject> GetFromPool(const std::string& modelId, const Vector3& position,
                                 const Quaternion& rotation);
    void ReturnToPool(const Ref<SceneObject>& player);

    /// PlayerController calls these; the listeners hear of it.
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
    bool _limitsSpawns = true;
};

/// The match's pool of networked objects: players by their models' names, and whatever else is registered in
/// it. To be made after PlayerManager::Initialize and handed to the room service.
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
