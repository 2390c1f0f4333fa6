#include "engine/animation/Animator.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/animation/AnimatorSync.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using namespace Vornhelm::Tarnwick::Player::Animation;

namespace {

/// A player's animator on the player's own client, and the one that another client shows.
class AnimatorSyncs : public GameTest {
  protected:
    struct Side {
        AnimatorSync sync;
        Ref<Animator> animator;
    };

    void SetUp() override {
        for (Side* const side : {&own, &other}) {
            side->animator = SceneObject::CreateWith<Animator>("Model");
            side->animator->SetController(config->animatorController);
            side->sync.Setup(config);
            side->sync.Initialize(side->animator);
        }
    }

    void Play(float seconds) {
        for (int i = 0; i < int(seconds * 50 + 0.5f); i++) {
            time += 0.02f;
            Frame(1, 0.02f);
            own.sync.Record(time);
        }
    }
    AnimatorStateMessage Send(bool isVisible = true) {
        AnimatorStateMessage message;
        own.sync.Capture(message);
        message = ReadMessage<AnimatorStateMessage>(WriteMessage(message));
        other.sync.Apply(message, isVisible);
        return message;
    }
    static int32_t WeaponState(const Side& side) {
        const auto& animator = side.animator;
        constexpr int layer = AnimatorStates::WeaponLayer;
        return (animator->IsInTransition(layer) ? animator->NextState(layer) : animator->CurrentState(layer))
            .shortNameHash;
    }

    const AssetRef<PlayerAnimationConfig> config =
        Assets::Load<PlayerAnimationConfig>("Settings/PlayerAnimationConfig");
    Side own, other;
    float time = 0;
};

}  // namespace

/// Triggers are not sent; the states that they lead to are.
TEST_F(AnimatorSyncs, OthersSeeAReload) {
    own.animator->SetInteger(AnimatorParameters::ActionIndex, 46);
    own.animator->SetTrigger(AnimatorParameters::Action);
    own.animator->SetFloat(AnimatorParameters::MoveY, 0.75f);
    Play(1.5f);
    own.animator->SetTrigger(AnimatorParameters::Reload);
    Play(0.3f);
    const auto message = Send();
    ASSERT_EQ(message.Layers.size(), 2u);
    EXPECT_TRUE(message.Layers[1].InTransition);
    EXPECT_NEAR(time - message.Layers[1].StateStartTime, 0.3f, 0.05f);
    EXPECT_EQ(WeaponState(other), AnimatorHash("Reload_M4"));
    EXPECT_FLOAT_EQ(other.animator->GetFloat(AnimatorParameters::MoveY), 0.75f);

    Play(0.6f);
    EXPECT_FALSE(Send().Layers[1].InTransition) << "the transition is still sent after 0.9 seconds";
    EXPECT_NEAR(other.animator->CurrentState(1).normalizedTime, own.animator->CurrentState(1).normalizedTime,
                0.02f);
}

TEST_F(AnimatorSyncs, StatesOfHiddenPlayersAreStoredButNotShown) {
    EXPECT_EQ(other.sync.AppliedLayerState(1), nullptr);
    own.animator->SetFloat(AnimatorParameters::MoveY, 1);
    Play(0.5f);
    Send(false);
    EXPECT_EQ(other.animator->GetFloat(AnimatorParameters::MoveY), 0);
    ASSERT_NE(other.sync.AppliedLayerState(0), nullptr);
    EXPECT_EQ(other.sync.AppliedLayerState(0)->StateHash, AnimatorHash("RunForward"));
}

/// Any client can send states that don't fit the animator here.
TEST_F(AnimatorSyncs, StatesOfAnotherAnimatorAreDropped) {
    AnimatorStateMessage message;
    own.sync.Capture(message);
    message.Floats.pop_back();
    other.sync.Apply(message, true);
    own.sync.Capture(message);
    message.Layers.emplace_back();
    other.sync.Apply(message, true);
    EXPECT_EQ(other.sync.AppliedLayerState(0), nullptr);
}
