#include "engine/animation/Animator.h"

#include "engine/scene/AssetFixture.h"
#include "engine/scene/Transform.h"

using namespace Engine;

namespace {

constexpr const char* Doors = R"(
type: AnimatorController
_clips:
  - {_name: Rest, _length: 1, _tracks: [{_object: Door, _property: position, _curves: [0]}]}
  - {_name: Open, _length: 2, _tracks: [{_object: Door, _property: position, _curves: [[[0, 0, 1], [2, 2, 1]]]}]}
  - {_name: Shake, _length: 1, _tracks: [{_object: Knob, _property: rotation, _curves: [0, 90, 0]}]}
_parameters: [[Speed, Float, 1], [Open, Trigger], [Side, Float], [Front, Float], [Step, Float], [Kind, Int]]
_layers:
  - _states:
      - {_name: Rest, _loops: yes}
      - {_name: Open, _speedParameter: Speed, _curves: [[Step, [[0, 0, 1], [1, 1, 1]]]]}
      - {_name: Right, _clip: Rest}
    _transitions:
      - {_name: Opening, _from: Rest, _to: Open, _duration: 0.5, _if: [{_parameter: Open}]}
      - {_from: Open, _to: Rest, _duration: 0, _after: 1}
      - {_from: Rest, _to: Right, _duration: 0, _if: [{_parameter: Side, _above: [0.1], _aboveSizeOf: [Front]}]}
  - _states: [{_name: Still}]
    _families:
      - _members: [[A, 1], [B, 2]]
        _valueParameter: Kind
        _states: [{_name: Shake_$, _clip: Shake}]
        _transitions: [{_to: Shake_$, _duration: 0.1}]
)";

class Animators : public AssetTest {
  protected:
    Animators() {
        Write("Doors.yaml", Doors);
        const auto object = SceneObject::Create("animated");
        door = SceneObject::Create("Door", object->GetTransform())->GetTransform();
        knob = SceneObject::Create("Knob", door)->GetTransform();
        animator = object->AddComponent<Animator>();
        animator->SetController(Assets::Load<AnimatorController>("Doors"));
    }
    std::string State(int layer = 0) {
        for (const char* name : {"Rest", "Open", "Right", "Still", "Shake_A", "Shake_B"}) {
            if (animator->CurrentState(layer).shortNameHash == AnimatorHash(name)) return name;
        }
        return "none";
    }
    Ref<Transform> door, knob;
    Ref<Animator> animator;
};

}  // namespace

TEST_F(Animators, TriggersStaySetUntilATransitionUsesThem) {
    animator->SetFloat("Side", 0);
    animator->Play(AnimatorHash("Open"));
    animator->SetTrigger("Open");
    Frame(2, 0.25f);
    EXPECT_EQ(State(), "Open");
    EXPECT_TRUE(animator->GetBool("Open")) << "the trigger was reset before a transition used it";
    EXPECT_FLOAT_EQ(door->LocalPosition().x, 0.5f);
    EXPECT_FLOAT_EQ(animator->GetFloat("Step"), 0.25f) << "the state did not write the parameter";
    animator->SetFloat("Step", 9);
    Frame(8, 0.25f);
    EXPECT_EQ(State(), "Rest");
    Frame(1, 0.1f);
    EXPECT_FALSE(animator->GetBool("Open"));
    EXPECT_TRUE(animator->IsInTransition(0));
    EXPECT_EQ(animator->Transition(0).userNameHash, AnimatorHash("Opening"));
    EXPECT_EQ(animator->NextState(0).shortNameHash, AnimatorHash("Open"));
}

TEST_F(Animators, CrossFadesAreReportedAsTransitionsImmediately) {
    animator->CrossFade(AnimatorHash("Open"), 0.5f, 0, 0.5f);
    EXPECT_TRUE(animator->IsInTransition(0));
    EXPECT_EQ(animator->NextState(0).shortNameHash, AnimatorHash("Open"));
    Frame(1, 0.25f);  // halfway to the target's position at that time
    EXPECT_NEAR(door->LocalPosition().x, 1.25f / 2, 1e-4f);
    Frame(1, 0.25f);
    EXPECT_FALSE(animator->IsInTransition(0));
    animator->Play(AnimatorHash("Unknown"));
    animator->CrossFade(AnimatorHash("Open"), 1, 7);
    EXPECT_EQ(State(), "Open");
}

TEST_F(Animators, InterruptedTransitionsContinueFromTheCurrentPose) {
    animator->SetFloat("Speed", 0);
    animator->Play(AnimatorHash("Open"), 0, 0.5f);
    animator->CrossFade(AnimatorHash("Rest"), 0.5f);
    Frame(2, 0.25f);
    EXPECT_NEAR(door->LocalPosition().x, 0.5f, 1e-4f) << "not halfway from 1 to 0";
    animator->CrossFade(AnimatorHash("Open"), 0.5f, 0, 0.9f);
    Frame(1, 0);
    EXPECT_NEAR(door->LocalPosition().x, 0.5f, 1e-4f);
    animator->CrossFade(AnimatorHash("Open"), 0.5f, 0, 0.9f);  // two calls before the next frame
    animator->CrossFade(AnimatorHash("Open"), 1, 0, 0.9f);
    const float length = animator->CurrentState(0).length;
    Frame(4, length / 8);
    EXPECT_NEAR(door->LocalPosition().x, (0.5f + 1.8f) / 2, 1e-4f);
}

TEST_F(Animators, PlayingTheTargetOfATransitionLetsItContinue) {
    animator->SetFloat("Speed", 0);
    animator->CrossFade(AnimatorHash("Open"), 0.5f);
    Frame(1, 0.25f);
    animator->Play(AnimatorHash("Open"), 0, 0.5f);
    EXPECT_TRUE(animator->IsInTransition(0));
    Frame(1, 0);
    EXPECT_NEAR(door->LocalPosition().x, 0.5f, 1e-4f) << "not halfway to the new position";
    animator->Play(AnimatorHash("Right"));
    EXPECT_FALSE(animator->IsInTransition(0)) << "another state did not end the transition";
}

TEST_F(Animators, ObjectsThatTheNextStateDoesNotMoveReturnSmoothly) {
    animator->Play(AnimatorHash("Shake_A"), 1);
    animator->CrossFade(AnimatorHash("Still"), 1, 1);
    Frame(2, 0.25f);
    EXPECT_NEAR(knob->LocalEulerAngles().y, 45, 0.1f);
}

TEST_F(Animators, EnabledAnimatorsWriteTheWholePoseInEveryFrame) {
    Frame();
    knob->SetLocalEulerAngles({30, 0, 0});  // as late hooks do with bones
    Frame(1, 0);
    EXPECT_EQ(knob->LocalEulerAngles(), Vector3()) << "the rotation was not reset";
    animator->SetEnabled(false);
    knob->SetLocalEulerAngles({30, 0, 0});
    Frame();
    EXPECT_NEAR(knob->LocalEulerAngles().x, 30, 1e-3f);
    animator->Play(AnimatorHash("Open"), 0, 0.5f);
    animator->Advance(0);
    EXPECT_FLOAT_EQ(door->LocalPosition().x, 1);
}

TEST_F(Animators, ConditionsCompareParametersAndFamiliesPickTheMatchingMember) {
    animator->SetFloat("Side", 0.5f);
    animator->SetFloat("Front", -0.8f);
    Frame();
    EXPECT_EQ(State(), "Rest");
    animator->SetFloat("Side", 0.9f);
    Frame();
    EXPECT_EQ(State(), "Right");

    animator->SetInteger("Kind", 2);
    Frame(1, 0.1f);
    Frame(1, 0.2f);
    EXPECT_EQ(State(1), "Shake_B");
    EXPECT_NEAR(knob->LocalEulerAngles().y, 90, 1e-3f);
}

TEST_F(Animators, ParametersAreKnownBeforeTheObjectIsActive) {
    const auto object = SceneObject::Create("temporary");
    object->SetActive(false);
    const auto other = object->AddComponent<Animator>();
    other->SetController(animator->Controller());
    ASSERT_EQ(other->Parameters().size(), 6u);
    EXPECT_EQ(other->Parameters()[1]._name, "Open");
    EXPECT_EQ(other->LayerCount(), 2);
}
