#include "tarnwick/player/animation/CharacterAnimatorController.h"

#include "engine/scene/Assets.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/player/PlayerNames.h"

namespace Vornhelm::Tarnwick::Player::Animation {

FIELDS(CharacterAnimatorController)

using Inventory::WeaponId;

std::vector<AnimatorController::Family::Member> CharacterAnimatorController::Members() const {
    std::vector<Family::Member> members;
    for (const WeaponId weapon : EnumValues<WeaponId>()) {
        if (weapon == WeaponId::DefuseKit) continue;  // never visible in a hand
        const std::string name = EnumName(weapon);
        std::string clips = name;
        while (!HasClip(AnimatorStates::Idle + clips)) {
            const auto other = Assets::FallbackPath(Format("Weapons/{0}/{0}", clips));
            if (!other) {
                throw ResourceNotFoundError(
                    Format("players cannot hold the weapon {0}: Player/WeaponClips has no clip {1}{0}, and "
                           "assets/Weapons/{0}.yaml names no weapon with clips as `like` (docs/adding.md)",
                           name, AnimatorStates::Idle));
            }
            clips = other->substr(other->rfind('/') + 1);
        }
        members.push_back({name, float(int(weapon)), clips});
    }
    return members;
}

}  // namespace Vornhelm::Tarnwick::Player::Animation
