#include "tarnwick/core/GameLayers.h"

#include "engine/scene/Layers.h"

namespace Vornhelm::Tarnwick {
namespace {

using Engine::Layers;
using Game = GameLayers;

[[maybe_unused]] const bool areSet = [] {
    Layers::SetName(Game::Level, "Level");
    Layers::SetName(Game::FirstPerson, "FirstPerson");
    Layers::SetName(Game::ContactSensor, "ContactSensor");
    Layers::SetName(Game::DroppedWeapon, "DroppedWeapon");
    Layers::SetName(Game::Player, "Player");
    Layers::SetName(Game::Barrier, "Barrier");
    Layers::SetName(Game::ShotSurface, "ShotSurface");
    Layers::SetName(Game::Hitbox, "Hitbox");
    Layers::SetName(Game::Occluder, "Occluder");
    Layers::SetName(Game::Ragdoll, "Ragdoll");
    Layers::SetName(Game::NearMiss, "NearMiss");
    Layers::SetName(Game::AmbienceZone, "AmbienceZone");
    Layers::SetName(Game::AmbienceTrigger, "AmbienceTrigger");

    // Players pass through each other. The contact sensor must not collide with its own player, who would
    // then never fall.
    for (const int layer : {Game::ContactSensor, Game::DroppedWeapon, Game::Player, Game::Ragdoll}) {
        Layers::SetCanCollide(Game::Level, layer, true);
    }
    for (const int layer : {Game::DroppedWeapon, Game::Player, Game::Ragdoll}) {
        Layers::SetCanCollide(Game::Barrier, layer, true);
    }
    Layers::SetCanCollide(Game::AmbienceZone, Game::AmbienceTrigger, true);

    // Casts without a mask ignore invisible walls, the copy of the level, hitboxes, occluders and triggers.
    Layers::Mask defaults = Layers::All;
    for (const int layer : {Game::ContactSensor, Game::Barrier, Game::ShotSurface, Game::Hitbox,
                            Game::Occluder, Game::NearMiss, Game::AmbienceZone, Game::AmbienceTrigger}) {
        defaults &= ~Layers::Of(layer);
    }
    Layers::SetDefault(defaults);
    return true;
}();

}  // namespace
}  // namespace Vornhelm::Tarnwick
