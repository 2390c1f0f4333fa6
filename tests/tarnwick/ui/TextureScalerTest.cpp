#include <gtest/gtest.h>

#include "engine/runtime/Journal.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/WorldFixture.h"
#include "tarnwick/ui/TextureScaler.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick {
namespace {

using namespace Engine;

/// Encodes the column in red and the row in green.
void Number(Texture& texture) {
    std::vector<Color> pixels;
    for (int y = 0; y < texture.Height(); y++) {
        for (int x = 0; x < texture.Width(); x++) pixels.emplace_back(float(x) / 5, float(y) / 5, 0.0f);
    }
    texture.SetPixels(pixels);
}

TEST(TextureScalerTest, SmoothsBetweenNeighbours) {
    Texture texture(2, 2);
    Number(texture);
    TextureScaler::Scale(texture, 2, 2);
    const std::vector<Color> pixels = texture.GetPixels();
    EXPECT_NEAR(pixels[0].r, 0, 0.01f);
    EXPECT_NEAR(pixels[1].r, 0.1f, 0.01f);
    EXPECT_NEAR(pixels[3].g, 0.1f, 0.01f);
}

TEST(TextureScalerTest, TakesEveryOtherPixelWithoutSmoothing) {
    Texture texture(4, 4);
    Number(texture);
    TextureScaler::ScalePoint(texture, 2, 2);
    const std::vector<Color> pixels = texture.GetPixels();
    EXPECT_NEAR(pixels[3].r, 0.4f, 0.01f);
    EXPECT_NEAR(pixels[3].g, 0.4f, 0.01f);
}

TEST(TextureScalerTest, MalformedPicturesDoNoHarm) {
    Engine::Journal::TakeErrors();
    const AssetRef<Texture> broken = TextureScaler::LoadTexture(std::vector<uint8_t>{1, 2, 3});
    EXPECT_EQ(broken->Width(), 1);
    EXPECT_EQ(Engine::Journal::TakeErrors().size(), 1u);
    TextureScaler::Scale(*broken, 96, 97);
    EXPECT_EQ(broken->Height(), 97);
    EXPECT_EQ(broken->GetPixels().back(), Color::White);
    TextureScaler::ScalePoint(*broken, 0, -1);
    EXPECT_EQ(broken->Width(), 1);

    Texture wide(500, 3);
    const std::vector<uint8_t> file = wide.ToPng();
    EXPECT_EQ(TextureScaler::LoadTexture(file)->Width(), 500);
}

using TransformUtilsTest = Engine::WorldTest;

TEST_F(TransformUtilsTest, OwnChildrenComeBeforeDeeperOnes) {
    const auto top = SceneObject::Create("Top")->GetTransform();
    const auto a = SceneObject::Create("A", top)->GetTransform();
    const auto deep = SceneObject::Create("Hand", a)->GetTransform();
    const auto b = SceneObject::Create("B", top)->GetTransform();
    const auto foot = SceneObject::Create("Foot", b)->GetTransform();
    EXPECT_EQ(TransformUtils::FindChildRecursive(top, "Hand"), deep);
    const auto near = SceneObject::Create("Hand", top)->GetTransform();
    EXPECT_EQ(TransformUtils::FindChildRecursive(top, "Hand"), near);
    EXPECT_FALSE(TransformUtils::FindChildRecursive(top, "Top"));
    foot->GetObject()->SetActive(false);
    TransformUtils::SetLayerRecursively(top->GetObject(), 8);
    EXPECT_EQ(foot->GetObject()->Layer(), 8);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
