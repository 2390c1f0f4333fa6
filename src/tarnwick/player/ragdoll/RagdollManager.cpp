#include "tarnwick/player/ragdoll/RagdollManager.h"

#include "tarnwick/core/Log.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerAssets.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/ragdoll/RagdollController.h"
#include "tarnwick/player/ragdoll/RagdollPool.h"
#include "tarnwick/settings/VideoSettingsStore.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(RagdollManager)

using Settings::VideoSettingsStore;

RagdollRequest::RagdollRequest(int32_t playerId, const std::string& modelId, const Ref<Player::BipedMap>& map,
                               const Vector3& characterVelocity)
    : _playerId(playerId), _bipedMap(map), _characterVelocity(characterVelocity) {
    PlayerAssets::Model model = PlayerAssets::ParseModelId(modelId);
    _team = model.team;
    _skinName = std::move(model.skin);
}

RagdollManager::RagdollManager() = default;
RagdollManager::~RagdollManager() = default;

void RagdollManager::Initialize(const PlayerCharacters& ctCharacters, const PlayerCharacters& trCharacters,
                                int poolSize, bool autoDestroy) {
    _ctPool = std::make_unique<RagdollPool>(ctCharacters, poolSize, autoDestroy);
    _trPool = std::make_unique<RagdollPool>(trCharacters, poolSize, autoDestroy);
    VideoSettingsStore::Instance().AddModelLodChanged({this, &RagdollManager::OnModelLodChanged});
}

void RagdollManager::WhenDestroyed() {
    LazySingleton::WhenDestroyed();
    VideoSettingsStore::Instance().RemoveModelLodChanged({this, &RagdollManager::OnModelLodChanged});
}

void RagdollManager::OnModelLodChanged() {
    _ctPool->ApplyMaximumLodLevel();
    _trPool->ApplyMaximumLodLevel();
}

RagdollPool& RagdollManager::GetPool(Game::Team team) const {
    if (team != Game::Team::Ct && team != Game::Team::Tr) {
        throw ArgumentError(Format("there are no ragdolls for the team {0}", team));
    }
    const auto& pool = team == Game::Team::Ct ? _ctPool : _trPool;
    if (!pool) throw InvalidOperationError("the match has no ragdolls yet");
    return *pool;
}

Ref<RagdollController> RagdollManager::GetFromPool(const RagdollRequest& request) {
    RagdollPool& pool = GetPool(request.Team());
    if (const auto former = FindRagdoll(request.PlayerId())) ReturnToPool(former);
    return pool.IsEmpty(request.SkinName()) ? nullptr : pool.GetFromPool(request.SkinName());
}

void RagdollManager::Simulate(const RagdollRequest& request, const Hit::HitData& hitData) {
    const Ref<RagdollController> ragdoll = GetFromPool(request);
    if (!ragdoll) {
        return Log::Of<RagdollManager>().Error("no ragdoll is left for the skin " + request.SkinName());
    }
    ragdoll->Initialize(request.Team(), request.PlayerId());
    _activeRagdolls[request.PlayerId()] = ragdoll;
    ragdoll->Simulate(request.BipedMap(), request.CharacterVelocity(), hitData);
}

void RagdollManager::ReturnToPool(const Ref<RagdollController>& ragdoll) {
    if (ragdoll->Team() == Game::Team::None) return;
    RagdollPool& pool = GetPool(ragdoll->Team());
    if (!pool.IsInUse(ragdoll)) return;
    _activeRagdolls.erase(ragdoll->PlayerId());
    ragdoll->StopAllRoutines();
    pool.ReturnToPool(ragdoll);
}

Ref<RagdollController> RagdollManager::FindRagdoll(int32_t playerId) const {
    const auto found = _activeRagdolls.find(playerId);
    return found == _activeRagdolls.end() ? nullptr : found->second;
}

}  // namespace Vornhelm::Tarnwick::Player
