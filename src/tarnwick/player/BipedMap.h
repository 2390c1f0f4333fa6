#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Player {

/// The bones of a character, of first-person arms or of a ragdoll, by name. It is on the model's root.
class BipedMap : public Component {
    REFLECTED(BipedMap, Component)

  public:
    /// These numbers are sent in messages about hits.
    enum class Bone : int32_t {
        Head = 0,
        Neck = 1,
        Spine1 = 2,
        Spine2 = 3,
        LeftUpperarm = 4,
        LeftForearm = 5,
        LeftHand = 6,
        LeftShoulder = 7,
        RightShoulder = 8,
        RightUpperarm = 9,
        RightForearm = 10,
        RightHand = 11,
        Hip = 12,
        LeftThigh = 13,
        LeftCalf = 14,
        LeftFoot = 15,
        RightThigh = 16,
        RightCalf = 17,
        RightFoot = 18,
        RightThumb0 = 19,
        LeftThumb0 = 20,
    };

    /// Returns null if the number is no bone, or if the model lacks it.
    Ref<Transform> GetBone(Bone bone) const;
    /// Finds the bones below this object by their names, except for the thumbs. For models whose file does
    /// not set this component's fields.
    void FindBones();

    // --- Hit zones; the thumbs are in none of them ---

    static bool IsHead(Bone bone) { return bone == Bone::Head || bone == Bone::Neck; }
    static bool IsChestOrArm(Bone bone) { return bone >= Bone::Spine2 && bone <= Bone::RightHand; }
    static bool IsLowerTorso(Bone bone) { return bone == Bone::Hip || bone == Bone::Spine1; }
    static bool IsLeg(Bone bone) { return bone >= Bone::LeftThigh && bone <= Bone::RightFoot; }
    static bool IsSpine(Bone bone) { return bone == Bone::Spine1 || bone == Bone::Spine2; }

  private:
    static Ref<Transform> BipedMap::*FieldOf(Bone bone);

    Ref<Transform> _head, _neck, _spine1, _spine2;
    Ref<Transform> _leftShoulder, _leftUpperarm, _leftForearm, _leftHand;
    Ref<Transform> _rightShoulder, _rightUpperarm, _rightForearm, _rightHand;
    Ref<Transform> _hip, _leftThigh, _leftCalf, _leftFoot, _rightThigh, _rightCalf, _rightFoot;
    Ref<Transform> _rightThumb0, _leftThumb0;
};
ENUM_NAMES(BipedMap::Bone, Head, Neck, Spine1, Spine2, LeftUpperarm, LeftForearm, LeftHand, LeftShoulder,
           RightShoulder, RightUpperarm, RightForearm, RightHand, Hip, LeftThigh, LeftCalf, LeftFoot,
           RightThigh, RightCalf, RightFoot, RightThumb0, LeftThumb0)

}  // namespace Vornhelm::Tarnwick::Player
