#include "Measure.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace {

using namespace Engine;

/// Ten soldiers run and change weapons, ten crouch.
const Measure soldiers("animate 20 soldiers with both layers", [] {
    World world;
    const auto controller = Assets::Load<AnimatorController>("Player/Character");
    if (!controller) throw ResourceNotFoundError("the soldiers' controller is missing");
    std::vector<Ref<Animator>> animators;
    for (int i = 0; i < 20; i++) {
        const auto body = Copy(Assets::Load<SceneObject>("Player/Characters/Guard/Guard_Mesh"));
        const auto animator = body->AddComponent<Animator>();
        animator->SetController(controller);
        animator->SetFloat("MoveY", i < 10 ? 1.0f : 0.0f);
        animator->SetFloat("Stance", i < 10 ? 1.0f : 0.0f);
        animator->SetInteger("ActionIndex", 44);
        animators.push_back(animator);
    }
    // The renderer asks for these in each frame.
    std::vector<Ref<Transform>> bones;
    for (const auto& animator : animators) {
        for (const auto& bone : animator->GetObject()->FindAllInDescendants<Transform>(true))
            bones.push_back(bone);
    }
    int round = 0;
    const auto frame = [&] {
        if (round++ % 30 == 0) {
            for (int i = 0; i < 10; i++) animators[size_t(i)]->SetTrigger("Action");
        }
        for (const auto& animator : animators) animator->Advance(0.016f);
        for (const auto& bone : bones) bone->LocalToWorld();
    };
    return Result{.value = Milliseconds(frame), .unit = "ms", .limit = 1};
});

}  // namespace
