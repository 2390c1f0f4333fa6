#include "tarnwick/level/LevelModel.h"

#include "engine/drawing/MeshFilter.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/MeshCollider.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/level/AmbientSoundTable.h"
#include "tarnwick/level/BombSite.h"
#include "tarnwick/level/Occluder.h"
#include "tarnwick/level/PrefixedNames.h"
#include "tarnwick/level/SpawnZone.h"
#include "tarnwick/level/SurfaceType.h"
#include "tarnwick/level/WeaponBuyZone.h"

namespace Vornhelm::Tarnwick::Level {

FIELDS(LevelModel, _ambience)

namespace {

using Game::SpawnZone;
using Game::Team;
using Game::Defuse::WeaponBuyZone;
using Inventory::Bomb::BombSite;
using Inventory::Bomb::BombSiteType;
using Occlusion::Dynamic::Occluder;
using Player::Hit::SurfaceType;
using Player::Hit::SurfaceTypes;
using Sound::AmbientType;

void AddSurface(const Ref<SceneObject>& node, SurfaceType type) {
    node->SetLayer(GameLayers::Level);
    node->AddComponent<MeshCollider>();

    const Ref<SceneObject> target = SceneObject::Create("Target", node->GetTransform());
    target->SetLayer(GameLayers::ShotSurface);
    target->SetTag(SurfaceTypes::TagOf(type));
    target->AddComponent<MeshCollider>()->SetMesh(node->GetComponent<MeshFilter>()->GetMesh());
}

void AddSound(const Ref<SceneObject>& node, AmbientType type, const Ref<Transform>& ambience) {
    node->SetLayer(GameLayers::AmbienceZone);
    node->SetTag(Sound::AmbientSoundTable::TagOf(type));
    node->AddComponent<BoxCollider>()->SetTrigger(true);
    node->GetTransform()->SetParent(ambience);
}

}  // namespace

void LevelModel::WhenCreated() {
    for (const Ref<Transform>& node : GetTransform()->Children()) SetUpNode(node->GetObject());
}

void LevelModel::SetUpNode(const Ref<SceneObject>& node) const {
    const std::string& name = node->Name();
    if (name == "Level") return;
    if (name == "Occluder") {
        node->AddComponent<Occluder>();
    } else if (name == "Barrier") {
        node->SetLayer(GameLayers::Barrier);
        node->AddComponent<BoxCollider>();
    } else if (const auto surface = PrefixedNames<SurfaceType>("Collider").Find(name)) {
        AddSurface(node, *surface);
    } else if (const auto spawning = PrefixedNames<Team>("SpawnZone").Find(name)) {
        node->AddComponent<SpawnZone>()->SetTeam(*spawning);
    } else if (const auto buying = PrefixedNames<Team>("WeaponBuyZone").Find(name)) {
        node->AddComponent<WeaponBuyZone>()->SetTeam(*buying);
    } else if (const auto site = PrefixedNames<BombSiteType>("BombSite").Find(name)) {
        node->AddComponent<BombSite>()->SetType(*site);
    } else if (const auto sound = PrefixedNames<AmbientType>("").Find(name)) {
        if (!_ambience)
            return Log::Of<LevelModel>().Error("'" + name + "' cannot be heard without an _ambience");
        AddSound(node, *sound, _ambience);
    } else {
        Log::Of<LevelModel>().Error("the level has a node with the unknown name '" + name + "'");
    }
}

}  // namespace Vornhelm::Tarnwick::Level
