#include "tarnwick/player/BipedMap.h"

#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Player {

FIELDS(BipedMap, _head, _neck, _spine1, _spine2, _leftShoulder, _leftUpperarm, _leftForearm, _leftHand,
       _rightShoulder, _rightUpperarm, _rightForearm, _rightHand, _hip, _leftThigh, _leftCalf, _leftFoot,
       _rightThigh, _rightCalf, _rightFoot, _rightThumb0, _leftThumb0)

Ref<Transform> BipedMap::*BipedMap::FieldOf(Bone bone) {
    switch (bone) {
        case Bone::Head:
            return &BipedMap::_head;
        case Bone::Neck:
            return &BipedMap::_neck;
        case Bone::Spine1:
            return &BipedMap::_spine1;
        case Bone::Spine2:
            return &BipedMap::_spine2;
        case Bone::LeftUpperarm:
            return &BipedMap::_leftUpperarm;
        case Bone::LeftForearm:
            return &BipedMap::_leftForearm;
        case Bone::LeftHand:
            return &BipedMap::_leftHand;
        case Bone::LeftShoulder:
            return &BipedMap::_leftShoulder;
        case Bone::RightShoulder:
            return &BipedMap::_rightShoulder;
        case Bone::RightUpperarm:
            return &BipedMap::_rightUpperarm;
        case Bone::RightForearm:
            return &BipedMap::_rightForearm;
        case Bone::RightHand:
            return &BipedMap::_rightHand;
        case Bone::Hip:
            return &BipedMap::_hip;
        case Bone::LeftThigh:
            return &BipedMap::_leftThigh;
        case Bone::LeftCalf:
            return &BipedMap::_leftCalf;
        case Bone::LeftFoot:
            return &BipedMap::_leftFoot;
        case Bone::RightThigh:
            return &BipedMap::_rightThigh;
        case Bone::RightCalf:
            return &BipedMap::_rightCalf;
        case Bone::RightFoot:
            return &BipedMap::_rightFoot;
        case Bone::RightThumb0:
            return &BipedMap::_rightThumb0;
        case Bone::LeftThumb0:
            return &BipedMap::_leftThumb0;
    }
    return nullptr;
}

Ref<Transform> BipedMap::GetBone(Bone bone) const {
    const auto field = FieldOf(bone);
    return field ? this->*field : nullptr;
}

void BipedMap::FindBones() {
    for (const Bone bone : EnumValues<Bone>()) {
        if (bone == Bone::RightThumb0 || bone == Bone::LeftThumb0) continue;
        this->*FieldOf(bone) = TransformUtils::FindChildRecursive(GetTransform(), EnumName(bone));
    }
}

}  // namespace Vornhelm::Tarnwick::Player
