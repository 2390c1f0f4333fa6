#include "engine/drawing/SceneRenderer.h"

#include <gtest/gtest.h>

#include "engine/drawing/Shapes.h"

using namespace Engine;

namespace {

/// Draws what a test adds, with a camera at the origin that looks along z.
class SceneRendererTest : public testing::Test {
  protected:
    DrawItem& Add(const AssetRef<Mesh>& mesh, const AssetRef<Material>& material, const Vector3& position,
                  const Vector3& angles = {}) {
        meshes.push_back(mesh);
        materials.push_back(material);
        DrawItem item;
        item.mesh = mesh.Get();
        item.material = material.Get();
        item.matrix = Matrix4::Transform(position, Quaternion::Euler(angles), Vector3::One);
        item.bounds = mesh->GetBounds().TransformedBy(item.matrix);
        item.id = ++lastId;
        items.push_back(item);
        return items.back();
    }
    static AssetRef<Material> Plain(const Color& color, Blending blending = Blending::Opaque) {
        auto material = MakeAsset<Material>(nullptr, Shading::Unlit, blending);
        material->SetColor(color);
        return material;
    }
    void Draw() {
        renderer.BeginFrame(items, lighting, view);
        renderer.Draw(device.Screen(), view);
    }
    /// Returns the colour in the image, 0 to 255; (0, 0) is the middle, (1, 1) the upper right corner.
    std::array<int, 3> At(float x, float y) {
        const Picture picture = device.Screen().Read();
        const uint8_t* p = picture.At(static_cast<int>((x + 1) * 63.5f), static_cast<int>((y + 1) * 63.5f));
        return {p[0], p[1], p[2]};
    }

    GraphicsDevice device{128, 128};
    SceneRenderer renderer{device};
    SceneView view = [] {
        SceneView made;
        made.aspect = 1;
        made.fieldOfView = 90;
        return made;
    }();
    Lighting lighting = [] {
        Lighting made;
        made.fogDistance = 0;
        return made;
    }();
    std::vector<DrawItem> items;
    std::vector<AssetRef<Mesh>> meshes;
    std::vector<AssetRef<Material>> materials;
    uint64_t lastId = 0;
};

constexpr std::array<int, 3> Red{255, 0, 0}, Green{0, 255, 0};

}  // namespace

TEST_F(SceneRendererTest, CloserSurfacesHideOthersAndBackFacesAreInvisible) {
    Add(MakeSquare(2), Plain({0, 1, 0}), {0, 0, 5});
    Add(MakeSquare(2), Plain({1, 0, 0}), {0, 0, 3});
    Add(MakeSquare(2), Plain({0, 0, 1}), {0, 0, 2}, {0, 180, 0});
    Draw();
    EXPECT_EQ(At(0, 0), Red);
    EXPECT_NE(At(0.9f, 0.9f), Red);
}

// Weapons are displayed in a dark studio.
TEST_F(SceneRendererTest, ADarkSkyHasNoClouds) {
    lighting.zenith = lighting.horizon = {0, 0, 0};
    lighting.sunStrength = 0;
    view.rotation = Quaternion::Euler(-60, 0, 0);
    Draw();
    for (const float x : {-0.8f, -0.4f, 0.0f, 0.4f, 0.8f}) EXPECT_EQ(At(x, 0), (std::array{0, 0, 0}));
}

TEST_F(SceneRendererTest, AColourTableChangesTheImage) {
    Add(MakeSquare(2), Plain({1, 0, 0}), {0, 0, 1});
    const auto table = MakeNeutralGradingTable();
    view.grading.table = table.get();
    Draw();
    EXPECT_EQ(At(0, 0), Red) << "the neutral table changed a colour";

    std::vector<Color> colours = table->GetPixels();
    for (Color& colour : colours) colour = {colour.g, colour.r, colour.b};
    table->SetPixels(colours);
    table->Apply();
    Draw();
    EXPECT_EQ(At(0, 0), Green);
    view.grading.blend = 1;
    Draw();
    EXPECT_EQ(At(0, 0), Red);
}

TEST_F(SceneRendererTest, AnAntiAliasedImageBlendsBetweenColourTables) {
    device.SetSamples(4);
    Add(MakeSquare(2), Plain({1, 0, 0}), {0, 0, 1});
    for (const int size : {16, 32}) {  // the table to blend to has 16 steps
        const auto table = MakeNeutralGradingTable(size), other = MakeNeutralGradingTable();
        std::vector<Color> colours = table->GetPixels();
        for (Color& colour : colours) colour = {colour.g, colour.r, colour.b};
        table->SetPixels(colours);
        table->Apply();
        view.grading = {table.get(), other.get(), 0};
        for (const float blend : {0.0f, 0.5f, 1.0f}) {
            view.grading.blend = blend;
            Draw();
            EXPECT_NEAR(At(0, 0)[0], 255 * blend, 2);
            EXPECT_NEAR(At(0, 0)[1], 255 * (1 - blend), 2);
        }
    }
}

TEST_F(SceneRendererTest, ASecondViewIsDrawnOverTheFirstEvenWithAntiAliasing) {
    for (const int samples : {1, 4}) {
        device.SetSamples(samples);
        items.clear();
        Add(MakeSquare(1), Plain({1, 0, 0}), {0, 0, 1}).layer = 0;
        Add(MakeSquare(1), Plain({0, 1, 0}), {0, 0, 5}).layer = 8;
        view.layers = ~Layers::Of(8);
        Draw();
        EXPECT_EQ(At(0, 0), Red);
        SceneView arms = view;
        arms.layers = Layers::Of(8);
        arms.drawsSky = false;
        renderer.Draw(device.Screen(), arms);
        EXPECT_EQ(At(0, 0), Green) << "the second view is not in front";
        EXPECT_EQ(At(0.3f, 0.3f), Red) << "the first view was erased";
        view.layers = Layers::All;
    }
}

TEST_F(SceneRendererTest, ShadowsFollowMovingThings) {
    // A wall that faces the sun, and a small square that casts a shadow on it from behind the camera.
    lighting.sunDirection = {0.0f, 0.0f, 1.0f};
    auto white = MakeAsset<Material>();
    Add(MakeSquare(20), white, {0, 0, 8});
    const size_t caster = items.size();
    Add(MakeSquare(2), white, {0, 0, -2});
    items[caster].layer = 11;
    const auto place = [&](float x) {
        items[caster].matrix = Matrix4::Transform({x, 0, -2}, Quaternion::Identity, Vector3::One);
        items[caster].bounds = items[caster].mesh->GetBounds().TransformedBy(items[caster].matrix);
        Draw();
    };
    place(0);
    const int dark = At(0, 0)[0], bright = At(0.6f, 0)[0];
    EXPECT_LT(dark, bright - 30);
    place(4.8f);
    EXPECT_EQ(At(0, 0)[0], bright);
    EXPECT_EQ(At(0.6f, 0)[0], dark);
    items.pop_back();
    Draw();
    EXPECT_EQ(At(0.6f, 0)[0], bright);
}

TEST_F(SceneRendererTest, NewWeaponsDoNotRedrawTheLevelsShadows) {
    const auto white = MakeAsset<Material>();
    const auto large = MakeSquare(2);
    std::vector<uint32_t> triangles(9000);  // without area, except for the last two
    triangles.insert(triangles.end(), {0, 1, 2, 0, 2, 3});
    large->SetTriangles(triangles);
    Add(large, white, {0, 0, 8});
    Draw();
    const auto redraws = [&] { return renderer.Shadows().GetStatistics().levelRedraws; };
    EXPECT_EQ(renderer.Shadows().GetStatistics().movingItems, 0)
        << "the large mesh did not count as the level immediately";
    const size_t weapon = items.size();
    for (int frame = 0; frame < 30; frame++) {
        if (frame % 10 == 0) {
            items.resize(weapon);
            Add(large, white, {0, 0, 2});
        }
        items[weapon].matrix = Matrix4::Transform({0.01f * float(frame), 0, 2}, {}, Vector3::One);
        Draw();
    }
    EXPECT_EQ(redraws(), 1);
}

TEST_F(SceneRendererTest, ThingsThatAppearRedrawOnlyTheShadowsAroundThem) {
    lighting.sunDirection = {0.0f, 0.0f, 1.0f};
    const auto white = MakeAsset<Material>();
    const auto wall = MakeSquare(20);
    std::vector<uint32_t> triangles(9000);  // without area, except for the last two
    triangles.insert(triangles.end(), {0, 1, 2, 0, 2, 3});
    wall->SetTriangles(triangles);
    Add(wall, white, {0, 0, 8});
    Add(MakeSquare(1), white, {9, 9, -4});  // the level extends from here to the wall
    Draw();
    const auto statistics = [&] { return renderer.Shadows().GetStatistics(); };
    const int bright = At(0, 0)[0];

    Add(MakeSquare(2), white, {0, 0, -2});
    Draw();
    EXPECT_EQ(statistics().movingItems, 1);
    const int dark = At(0, 0)[0];
    EXPECT_LT(dark, bright - 30);
    for (int frame = 0; frame < 70; frame++) Draw();
    EXPECT_EQ(statistics().movingItems, 0) << "it did not become part of the level";
    EXPECT_EQ(At(0, 0)[0], dark);
    items.pop_back();
    Draw();
    EXPECT_EQ(At(0, 0)[0], bright);
    EXPECT_EQ(statistics().levelRedraws, 1);
}

TEST_F(SceneRendererTest, CrossingALevelInTheSeaDoesNotRedrawItsShadows) {
    const auto level = MakeAsset<Mesh>();
    level->SetVertices({{-40, 0, 10},
                        {-40, 5, 10},
                        {40, 5, 10},
                        {40, 0, 10},
                        {-200, 0, -200},
                        {-200, 0, 200},
                        {200, 0, 200},
                        {200, 0, -200}});
    std::vector<uint32_t> triangles(9000);  // without area, except for the last four
    triangles.insert(triangles.end(), {0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7});
    level->SetTriangles(triangles);
    level->DivideIntoCells(16);
    Add(level, MakeAsset<Material>(), {});
    const auto redraws = [&] { return renderer.Shadows().GetStatistics().levelRedraws; };
    for (const float x : {-35.0f, 0.0f, 35.0f}) {
        view.position = {x, 2, 10};
        Draw();
        EXPECT_EQ(redraws(), 1);
    }
    view.position = {150, 2, 0};
    Draw();
    EXPECT_EQ(redraws(), 2) << "the shadow map did not follow the camera out of the level";
}

TEST_F(SceneRendererTest, DrawsIntoATextureThatIsReadBack) {
    Add(MakeSquare(2), Plain({1, 0, 0}), {0, 0, 1});
    const RenderTarget target(32, 32);
    renderer.BeginFrame(items, lighting, view);
    renderer.Draw(target, view);
    Texture still(32, 32, TextureFormat::Rgb, false);
    still.ReadTarget(target, 0, 0, 32, 32, 0, 0);
    EXPECT_EQ(still.GetPixels(16, 16, 1, 1)[0], Color(1, 0, 0));
}

TEST_F(SceneRendererTest, LensFlaresCoverTheirSurroundingsWhileTheirSourceIsVisible) {
    lighting.shadowStrength = 0;
    Add(MakeSquare(2), Plain({1, 0, 0}), {0, 0, 4});
    Add(MakeSquare(4), Plain({0, 1, 0}, Blending::Additive), {0, 0, 5}).source = Vector3{0, 0, 3.9f};
    const auto settle = [&] {
        for (int i = 0; i < 8; i++) {
            Draw();
            device.Present();
        }
        return At(0, 0);
    };
    EXPECT_EQ(settle(), (std::array<int, 3>{255, 255, 0})) << "the surface in front of it hides the flare";
    items[1].source = Vector3{0, 0, 4.1f};
    EXPECT_EQ(settle(), Red) << "the flare of a hidden lamp is visible";
}

TEST_F(SceneRendererTest, MarksOnWallsAreVisibleEvenIfTheyFaceAway) {
    Add(MakeSquare(4), Plain({1, 0, 0}), {0, 0, 3});
    const auto mark = MakeAsset<Mesh>();
    mark->SetVertices({{1, 1, 2.999f}, {-1, 1, 2.999f}, {1, -1, 2.999f}, {-1, -1, 2.999f}});
    mark->SetTriangles({0, 1, 2, 2, 1, 3});
    mark->SetBounds({{}, {250, 250, 250}});
    Add(mark, Plain({0, 1, 0}, Blending::Transparent), {});
    Draw();
    EXPECT_EQ(At(0, 0), Green);
    mark->SetVertices(std::vector<Vector3>(4));
    Draw();
    EXPECT_EQ(At(0, 0), Red) << "unused marks, which are all zeros, were drawn";
}

TEST_F(SceneRendererTest, AColourTableFromAFileKeepsTheImagesDetail) {
    Picture noise(64, 64);
    for (size_t i = 0; i < noise.pixels.size(); i++)
        noise.pixels[i] = uint8_t(i % 4 == 3 ? 255 : i * i * 7 / 3);
    Add(MakeSquare(2), MakeAsset<Material>(MakeAsset<Texture>(noise), Shading::Unlit), {0, 0, 1});
    Draw();
    const Picture plain = device.Screen().Read();
    const Texture table(MakeNeutralGradingTable()->GetPicture());  // with mip levels, like those from files
    view.grading.table = &table;
    Draw();
    const Picture graded = device.Screen().Read();
    int difference = 0;
    for (size_t i = 0; i < plain.pixels.size(); i++) {
        difference = std::max(difference, std::abs(plain.pixels[i] - graded.pixels[i]));
    }
    EXPECT_LE(difference, 3);
}
