#pragma once

#include <unordered_map>

#include "tarnwick/core/Singleton.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/player/PlayerCharacters.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct HitData;
}

namespace Vornhelm::Tarnwick::Player {

class BipedMap;
class RagdollController;
class RagdollPool;

/// A dying player: whose body falls, from which pose and how fast.
class RagdollRequest {
  public:
    /// `modelId` is the name of the player's object; see PlayerAssets::ParseModelId. `map` belongs to the
    /// model that currently represents the player.
    RagdollRequest(int32_t playerId, const std::string& modelId, const Ref<Player::BipedMap>& map,
                   const Vector3& characterVelocity);

    int32_t PlayerId() const { return _playerId; }
    Game::Team Team() const { return _team; }
    const std::string& SkinName() const { return _skinName; }
    const Ref<Player::BipedMap>& BipedMap() const { return _bipedMap; }
    const Vector3& CharacterVelocity() const { return _characterVelocity; }

  private:
    int32_t _playerId;
    Game::Team _team = Game::Team::None;
    std::string _skinName;
    Ref<Player::BipedMap> _bipedMap;
    Vector3 _characterVelocity;
};

/// The bodies of dead players. Their number is fixed for each skin: while all are in use, further deaths of
/// players with that skin show none. The manager is destroyed with the match's scene.
class RagdollManager : public LazySingleton<RagdollManager> {
    REFLECTED(RagdollManager, LazySingleton<RagdollManager>)

  public:
    RagdollManager();
    ~RagdollManager() override;

    /// Called once per match. Creates `poolSize` bodies for each skin. With `autoDestroy`, they vanish after
    /// 3 s, or when they are out of sight.
    void Initialize(const PlayerCharacters& ctCharacters, const PlayerCharacters& trCharacters, int poolSize,
                    bool autoDestroy);

    /// Makes a player's body fall, pushed by the hit.
    void Simulate(const RagdollRequest& request, const Hit::HitData& hitData);
    /// Hides a body and returns it to its pool. Does nothing if it is already there.
    void ReturnToPool(const Ref<RagdollController>& ragdoll);

    /// Returns a player's body by actor number, or null if there is none.
    Ref<RagdollController> FindRagdoll(int32_t playerId) const;

  protected:
    void WhenDestroyed() override;

  private:
    RagdollPool& GetPool(Game::Team team) const;
    /// Returns null if all bodies of that skin are in use.
    Ref<RagdollController> GetFromPool(const RagdollRequest& request);
    void OnModelLodChanged();

    std::unique_ptr<RagdollPool> _ctPool, _trPool;
    std::unordered_map<int32_t, Ref<RagdollController>> _activeRagdolls;  // by actor number
};

}  // namespace Vornhelm::Tarnwick::Player
