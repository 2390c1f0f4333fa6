#include "tarnwick/player/PlayerModelFactory.h"

#include "engine/math/Random.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerAssets.h"
#include "tarnwick/player/PlayerController.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Player {
namespace {

void CheckLevels(const Ref<BipedMap>& model) {
    if (!model->GetComponent<SkinnedMeshLodGroup>().IsEmpty()) return;
    throw ArgumentError("the model '" + model->Name() + "' has no levels of detail");
}

const std::string& PickOne(const std::vector<std::string>& names) {
    return names.at(size_t(Random::Shared().Int(0, int(names.size()))));
}

}  // namespace

PlayerModelFactory::PlayerModelFactory(const Ref<PlayerController>& prototype, const std::string& armsName,
                                       const PlayerCharacters& characters, int poolSize)
    : _prototype(prototype), _characters(characters), _armsName(armsName) {
    if (prototype.IsEmpty()) throw ArgumentNullError("the players' prototype is missing");
    _armsModel = PlayerAssets::LoadArmsModel(armsName);
    TransformUtils::SetLayerRecursively(_armsModel->GetObject(), GameLayers::FirstPerson);
    CheckLevels(_armsModel);
    Initialize(poolSize);
}

std::string PlayerModelFactory::PickSkin() {
    std::vector<std::string> free;
    for (const std::string& skin : _characters.skins) {
        if (!IsEmpty(skin)) free.push_back(skin);
    }
    return PickOne(free.empty() ? _characters.skins : free);
}

void PlayerModelFactory::ApplyMaximumLodLevel() {
    for (const auto& [player, lods] : ObjectData()) {
        lods.armsLods->ApplyMaximumLodLevel();
        lods.characterLods->ApplyMaximumLodLevel();
    }
}

OrderedMap<std::string, Ref<BipedMap>> PlayerModelFactory::CreatePrototypes() {
    auto models = PlayerAssets::LoadCharacterModels(_characters);
    for (const auto& [skin, model] : models) CheckLevels(model);
    return models;
}

void PlayerModelFactory::ConfigurePrototypes() {
    KeyedObjectPool::ConfigurePrototypes();
    ResourceLoader::UnloadIfLoaded(_armsMaterial);
    _armsMaterial = PlayerAssets::LoadArmsMaterial(_armsName);
}

PlayerModelFactory::PoolEntry PlayerModelFactory::Create(const std::string& skin, Ref<BipedMap>& character) {
    const Ref<PlayerController> player = Copy(_prototype);
    const Ref<BipedMap> arms = Copy(_armsModel), body = Copy(character);
    player->Setup(body, arms);
    player->GetObject()->SetActive(false);
    return {player,
            {.characterLods = ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(body),
             .armsLods = ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(arms)}};
}

void PlayerModelFactory::ConfigureObject(const Ref<PlayerController>& player, PlayerModelLods& lods,
                                         Ref<BipedMap>& character) {
    for (const auto& renderer : lods.armsLods->Renderers()) renderer->SetMaterial(_armsMaterial->Material());
}

}  // namespace Vornhelm::Tarnwick::Player
