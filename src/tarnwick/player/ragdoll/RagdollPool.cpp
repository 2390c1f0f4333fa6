#include "tarnwick/player/ragdoll/RagdollPool.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/PlayerAssets.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/ragdoll/RagdollController.h"
#include "tarnwick/player/ragdoll/RagdollParameters.h"

namespace Vornhelm::Tarnwick::Player {

RagdollPool::RagdollPool(const PlayerCharacters& characters, int poolSize, bool autoDestroy)
    : _characters(characters),
      _template(ResourceLoader::Load<BipedMap>(PlayerPaths::Ragdoll)),
      _parameters(ResourceLoader::Load<RagdollParameters>(PlayerPaths::RagdollParameters)),
      _autoDestroy(autoDestroy) {
    Initialize(poolSize);
}

OrderedMap<std::string, Ref<BipedMap>> RagdollPool::CreatePrototypes() {
    auto models = PlayerAssets::LoadCharacterModels(_characters);
    for (const auto& [skin, model] : models) {
        if (!model->GetComponent<SkinnedMeshLodGroup>()) {
            throw ArgumentError("the model '" + model->Name() + "' has no levels of detail");
        }
    }
    return models;
}

RagdollPool::PoolEntry RagdollPool::Create(const std::string& skin, Ref<BipedMap>& character) {
    const Ref<SceneObject> body = Copy(character)->GetObject();
    body->SetName("Ragdoll_" + skin);
    const auto ragdoll = body->AddComponent<RagdollController>();
    ragdoll->Setup(_template, _parameters, _autoDestroy);
    ragdoll->OnReturnToPool();
    return {ragdoll, {ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(body)}};
}

void RagdollPool::ReturnToPool(const Ref<RagdollController>& ragdoll) {
    KeyedObjectPool::ReturnToPool(ragdoll);
    ragdoll->OnReturnToPool();
}

void RagdollPool::ApplyMaximumLodLevel() {
    for (const auto& [ragdoll, lods] : ObjectData()) lods.lods->ApplyMaximumLodLevel();
}

}  // namespace Vornhelm::Tarnwick::Player
