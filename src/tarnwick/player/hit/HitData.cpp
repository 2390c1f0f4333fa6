#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Player::Hit {

void HitMessage::Check() const {
    if (Bone < BipedMap::Bone::Head || Bone > BipedMap::Bone::LeftThumb0) {
        throw OutOfRangeError(Format("a hit on bone {0}, which does not exist", int(Bone)));
    }
    if (Impulse < 0) throw OutOfRangeError(Format("a hit has a negative impulse: {0}", Impulse));
    if (Damage < 0) throw OutOfRangeError(Format("a hit has negative damage: {0}", Damage));
}

void HitData::CheckImpulse() const {
    constexpr float strongest = 1000;  // a bomb gives 150
    float sum = 0;
    for (const HitMessage& hit : BoneHits) sum += hit.Impulse;
    if (sum > strongest) throw OutOfRangeError(Format("the impulse of a hit is too large: {0}", sum));
}

const HitMessage& HitData::FirstHit() const {
    if (BoneHits.empty()) throw IndexOutOfRangeError("the hit has no bones");
    return BoneHits.front();
}

}  // namespace Vornhelm::Tarnwick::Player::Hit
