#include "PhysicsFixture.h"
#include "engine/physics/CharacterJoint.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

struct Bone {
    const char* name;
    const char* parent;
    Vector3 position;
    Vector3 center, size;  // size of a capsule: radius, height, axis
    bool isBox;
    float mass;
    Vector3 axis;
    float low, high, swing1, swing2;
};

/// A character of 1.8 m in a T-pose. Its right side mirrors the left one.
const std::vector<Bone> Bones = {
    {"Hip", "", {0, 0.98f, 0}, {}, {0.35f, 0.22f, 0.23f}, true, 12, {}, 0, 0, 0, 0},
    {"Spine1",
     "Hip",
     {0, 0.12f, 0},
     {0, 0.08f, 0},
     {0.34f, 0.2f, 0.22f},
     true,
     10,
     {1, 0, 0},
     -15,
     25,
     10,
     10},
    {"Spine2",
     "Spine1",
     {0, 0.18f, 0},
     {0, 0.1f, 0},
     {0.38f, 0.26f, 0.24f},
     true,
     14,
     {1, 0, 0},
     -15,
     25,
     15,
     10},
    {"Head",
     "Spine2",
     {0, 0.31f, 0.01f},
     {0, 0.11f, 0.01f},
     {0.19f, 0.25f, 0.23f},
     true,
     5,
     {1, 0, 0},
     -35,
     35,
     40,
     20},
    {"LeftUpperarm",
     "Spine2",
     {-0.18f, 0.17f, 0},
     {-0.14f, 0, 0},
     {0.06f, 0.3f, 0},
     false,
     2.5f,
     {1, 0, 0},
     -60,
     60,
     75,
     75},
    {"LeftForearm",
     "LeftUpperarm",
     {-0.28f, 0, 0},
     {-0.125f, 0, 0},
     {0.05f, 0.28f, 0},
     false,
     1.8f,
     {0, 1, 0},
     0,
     130,
     5,
     5},
    {"LeftHand",
     "LeftForearm",
     {-0.25f, 0, 0},
     {-0.07f, 0, 0},
     {0.16f, 0.05f, 0.1f},
     true,
     0.6f,
     {1, 0, 0},
     -20,
     20,
     30,
     20},
    {"LeftThigh",
     "Hip",
     {-0.1f, -0.04f, 0},
     {0, -0.22f, 0},
     {0.09f, 0.46f, 1},
     false,
     8,
     {1, 0, 0},
     -85,
     25,
     30,
     20},
    {"LeftCalf",
     "LeftThigh",
     {0, -0.44f, 0},
     {0, -0.21f, 0},
     {0.07f, 0.44f, 1},
     false,
     4,
     {1, 0, 0},
     0,
     125,
     5,
     5},
    {"LeftFoot",
     "LeftCalf",
     {0, -0.42f, 0},
     {0, -0.04f, 0.07f},
     {0.1f, 0.09f, 0.27f},
     true,
     1.2f,
     {1, 0, 0},
     -25,
     35,
     15,
     5},
};

class RagdollTest : public PhysicsTest {
  protected:
    struct Part {
        Ref<RigidBody> body;
        Ref<RigidBody> parent;
        Vector3 place;  // of its joint, in the parent's space
        const Bone* bone;
        bool isMirrored;
    };
    std::map<std::string, Part> parts;

    void Add(const Bone& bone, bool isMirrored) {
        const auto side = [&](Vector3 v) { return isMirrored ? Vector3{-v.x, v.y, v.z} : v; };
        const auto named = [&](std::string name) {
            return isMirrored && name.starts_with("Left") ? "Right" + name.substr(4) : name;
        };
        Part part{{}, {}, side(bone.position), &bone, isMirrored};
        if (*bone.parent) part.parent = parts.at(named(bone.parent)).body;
        const Ref<SceneObject> object = SceneObject::Create(
            named(bone.name), part.parent ? part.parent->GetTransform() : Ref<Transform>());
        object->SetLayer(17);
        object->GetTransform()->SetLocalPosition(part.place);
        if (bone.isBox) {
            const auto box = object->AddComponent<BoxCollider>();
            box->SetCenter(side(bone.center));
            box->SetSize(bone.size);
        } else {
            const auto capsule = object->AddComponent<CapsuleCollider>();
            capsule->SetCenter(side(bone.center));
            capsule->SetRadius(bone.size.x);
            capsule->SetHeight(bone.size.y);
            capsule->SetDirection(int(bone.size.z));
        }
        part.body = object->AddComponent<RigidBody>();
        part.body->SetMass(bone.mass);
        part.body->SetDrag(0.1f);
        part.body->SetAngularDrag(0.5f);
        if (part.parent) {
            const bool turns = isMirrored && bone.axis.y > 0;
            JointSettings settings;
            settings.axis = bone.axis;
            settings.lowTwist.limit = turns ? -bone.high : bone.low;
            settings.highTwist.limit = turns ? -bone.low : bone.high;
            settings.swing1.limit = bone.swing1;
            settings.swing2.limit = bone.swing2;
            const auto joint = object->AddComponent<CharacterJoint>();
            joint->SetSettings(settings);
            joint->SetConnectedBody(part.parent);
        }
        parts[named(bone.name)] = part;
    }
};

TEST_F(RagdollTest, FallsOverAndComesToRestInOnePiece) {
    Layers::SetCanCollide(0, 17, true);
    PutFloor({0, 0, 0}, 60);
    for (const Bone& bone : Bones) Add(bone, false);
    for (const Bone& bone : Bones) {
        if (std::string(bone.name).starts_with("Left")) Add(bone, true);
    }
    ASSERT_EQ(parts.size(), 16u);
    for (const auto& [name, part] : parts) part.body->SetVelocity({0, 0, 3});
    parts["Spine2"].body->AddImpulse({0, 15, 45});

    float widestGap = 0, fastest = 0;
    int sunk = 0;
    for (int step = 0; step < 150; step++) {
        Frame(1, Clock::PhysicsStepLength * 1.0001f);
        fastest = 0;
        float lowest = 0;
        for (const auto& [name, part] : parts) {
            fastest = std::max(fastest, part.body->Velocity().Length());
            lowest = std::min(lowest, part.body->GetComponent<Collider>()->WorldBounds().Min().y);
            if (!part.parent) continue;
            const float gap = Vector3::Distance(part.body->GetTransform()->Position(),
                                                part.parent->GetTransform()->PointToWorld(part.place));
            widestGap = std::max(widestGap, gap);
        }
        if (lowest < -0.03f) sunk++;
    }
    EXPECT_LT(widestGap, 0.03f);
    EXPECT_LT(sunk, 25);  // the depth at any moment depends on the machine's rounding
    EXPECT_LT(fastest, 0.2f);
    EXPECT_LT(parts["Head"].body->GetTransform()->Position().y, 0.5f);
    for (const auto& [name, part] : parts) {
        if (!part.parent || part.bone->swing1 > 5) continue;
        // Elbows and knees bend only one way.
        const Quaternion bend =
            part.parent->GetTransform()->Rotation().Inverse() * part.body->GetTransform()->Rotation();
        const Vector3 axis = part.bone->axis;
        float angle = 2 * std::atan2(Vector3::Dot({bend.x, bend.y, bend.z}, axis), bend.w) * RadiansToDegrees;
        angle = DeltaAngle(0, angle) * (part.isMirrored && axis.y > 0 ? -1.f : 1.f);
        EXPECT_GT(angle, -10) << name;
        EXPECT_LT(angle, 140) << name;
    }
}

}  // namespace
}  // namespace Engine
