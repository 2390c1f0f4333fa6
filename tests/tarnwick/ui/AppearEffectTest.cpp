#include "tarnwick/ui/AppearEffect.h"

#include <algorithm>
#include <set>

#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick {
namespace {

class AppearEffectTest : public UiTest {
  protected:
    /// Returns all sizes that a new object has until it is fully grown.
    std::set<float> Sizes(float frameTime) {
        const Ref<SceneObject> object = AddRectangle("Notice", {0, 0, 100, 100})->GetObject();
        object->AddComponent<AppearEffect>();
        std::set<float> sizes;
        for (float passed = 0; passed < 0.3f; passed += frameTime) {
            sizes.insert(object->GetTransform()->LocalScale().x);
            Frame(1, frameTime);
        }
        return sizes;
    }
};

// Letters are drawn and cached for each size, and the cache has little space.
TEST_F(AppearEffectTest, UsesTheSameSizesAtAnyFrameRate) {
    const std::set<float> usual = Sizes(1.0f / 60);
    EXPECT_GT(usual.size(), 5u);
    EXPECT_EQ(*usual.rbegin(), 1);
    for (const float frameTime : {0.003f, 0.013f, 0.021f}) {
        EXPECT_TRUE(std::ranges::includes(usual, Sizes(frameTime))) << frameTime;
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
