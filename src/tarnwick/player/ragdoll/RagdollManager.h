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

/// A player who dies: whose body falls, from which pose and how fast.
class RagdollRequest {
  public:
    /// The model's id is the name of the player's object; see PlayerAssets::ParseModelId. The map is that of
    /// the model which stands for him now.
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

/// The bodies of dead players. There are as many as were made at the start: a death beyond them shows none.
/// It goes with the match's scene.
class RagdollManager : public LazySingleton<RagdollManager> {
    REFLECTED(RagdollManager, LazySingleton<RagdollManager>)

  public:
    RagdollManager();
    ~RagdollManager() override;

    /// Once in a match; makes that many bodies of each skin. `autoDestroy`: they vanish after 3
    /// s, or out of sight.
    void Initialize(const PlayerCharacters& ctCharacters, const PlayerCharacters& trCharacters, int poolSize,
                    bool autoDestroy);

    /// Lets a player's body fall, pushed by the hit.
    void Simulate(const RagdollRequest& request, const Hit::HitData& hitData);
    /// Before it vanishes by itself; nothing happens to one that has.
    void ReturnToPool(const Ref<RagdollController>& ragdoll);

    /// The body of a player, by actor number; empty when none lies there.
    Ref<RagdollController> FindRagdoll(int32_t playerId) const;

  protected:
    void WhenDestroyed() override;

  private:
    RagdollPool& GetPool(Game::Team team) const;
    /// Empty when all of that skin lie somewhere.
    Ref<RagdollController> GetFromPool(const RagdollRequest& request);
    void OnModelLodChanged();

    std::unique_ptr<RagdollPool> _ctPool, _trPool;
    std::unordered_map<int32_t, Ref<RagdollController>> _activeRagdolls;  // by actor number
};

}  // namespace Vornhelm::Tarnwick::Player
