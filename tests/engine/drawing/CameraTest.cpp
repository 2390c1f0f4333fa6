#include "engine/drawing/Camera.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Shapes.h"
#include "engine/scene/WorldFixture.h"
#include "engine/system/Device.h"

using namespace Engine;

namespace {

class Highlight : public Component, public CameraListener {
    REFLECTED(Highlight, Component)

  public:
    void BeforeCameraDraws() override { calls++; }
    int calls = 0;
};
FIELDS(Highlight)

class CameraTest : public WorldTest {
  protected:
    Ref<MeshRenderer> AddSquare(const Vector3& position, int layer, const Color& color = Color::White) {
        const auto object = SceneObject::Create("Square");
        object->SetLayer(layer);
        object->GetTransform()->SetPosition(position);
        object->AddComponent<MeshFilter>()->SetMesh(MakeSquare(2));
        const auto material = MakeAsset<Material>(nullptr, Shading::Unlit);
        material->SetColor(color);
        const auto renderer = object->AddComponent<MeshRenderer>();
        renderer->SetMaterial(material);
        return renderer;
    }
    Ref<Camera> camera = SceneObject::CreateWith<Camera>("Camera");
};

}  // namespace

TEST_F(CameraTest, ConvertsPointsToItsImageAndBack) {
    Device::Current().screen.SetResolution(200, 100);
    camera->SetFieldOfView(90);
    camera->GetTransform()->SetPosition({1, 2, 3});
    camera->GetTransform()->SetEulerAngles({0, 90, 0});
    // The point is 10 m in front of the camera, 10 m to its left and 5 m up. At that distance, the image
    // extends 10 m up and 20 m to the left.
    const Vector3 at = camera->WorldToViewport({11, 7, 13});
    EXPECT_NEAR(at.x, 0.25f, 1e-5f);
    EXPECT_NEAR(at.y, 0.75f, 1e-5f);
    EXPECT_NEAR(at.z, 10, 1e-4f);
    EXPECT_NEAR(camera->WorldToScreen({11, 7, 13}).x, 50, 1e-3f);
    EXPECT_LT(Vector3::Distance(camera->ViewportToWorld(at), {11, 7, 13}), 1e-4f);
    EXPECT_LT(camera->WorldToViewport({0, 2, 3}).z, 0) << "a point behind it has a positive distance";

    const Ray ray = camera->ViewportPointToRay({0.25f, 0.75f});
    EXPECT_LT(Vector3::Distance(ray.direction, Vector3{10, 5, 10}.Normalized()), 1e-5f);
}

TEST_F(CameraTest, ReportsWhatItShowsWithoutADisplay) {
    const auto seen = AddSquare({0, 0, 5}, 0), other = AddSquare({0, 0, 5}, 8);
    AddSquare({0, 0, -5}, 0);
    const auto show = [&] { return world.System<DrawingSystem>().ShownBy(*camera); };
    ASSERT_EQ(show().size(), 2u);
    EXPECT_EQ(show()[0].renderer, seen);
    EXPECT_EQ(show()[1].layer, 8);
    other->SetEnabled(false);
    EXPECT_EQ(show().size(), 1u);
    seen->GetObject()->SetActive(false);
    EXPECT_TRUE(show().empty());
}

TEST_F(CameraTest, TheMainCameraIsTheFirstOneMarkedAsMain) {
    EXPECT_FALSE(Camera::Main());
    const auto second = SceneObject::CreateWith<Camera>("Second"),
               third = SceneObject::CreateWith<Camera>("Third");
    second->SetMain(true);
    third->SetMain(true);
    EXPECT_EQ(Camera::Main(), second);
    Destroy(second->GetObject());
    EXPECT_EQ(Camera::Main(), third) << "a camera marked for destruction was returned";
}

TEST_F(CameraTest, DrawsCommandsWithTheirMaterialAndCallsListeners) {
    GraphicsDevice device(64, 64);
    const auto listener = camera->GetObject()->AddComponent<Highlight>();
    const auto renderer = AddSquare({0, 0, 5}, 0, {1, 0, 0});
    const auto commands = std::make_shared<CommandList>();
    camera->AddCommands(commands);
    const auto middle = [&] {
        Frame();
        const Picture picture = device.Screen().Read(32, 32, 1, 1);
        return Color(picture.pixels[0] / 255.0f, picture.pixels[1] / 255.0f, picture.pixels[2] / 255.0f);
    };
    EXPECT_EQ(middle(), Color(1, 0, 0));
    EXPECT_EQ(listener->calls, 1);
    const auto green = MakeAsset<Material>(nullptr, Shading::Unlit);
    green->SetColor({0, 1, 0});
    green->SetShowsThroughWalls(true);
    commands->DrawRenderer(renderer, green);
    EXPECT_EQ(middle(), Color(0, 1, 0));
    commands->Clear();
    EXPECT_EQ(middle(), Color(1, 0, 0));
}

TEST_F(CameraTest, DoesNotOutlineAnythingTooCloseToIt) {
    GraphicsDevice device(64, 64);
    const auto outlined = AddSquare({0, 0, 3}, 0);
    const auto rim = MakeAsset<Material>(nullptr, Shading::Rim);
    rim->SetColor({1, 0, 0});
    outlined->SetMaterial(rim);
    outlined->GetTransform()->SetEulerAngles({0, 80, 0});
    const auto middle = [&] {
        Frame();
        return device.Screen().Read(32, 32, 1, 1).pixels;
    };
    const auto seen = middle();
    outlined->GetTransform()->SetPosition({0, 0, 0.5f});
    const auto within = middle();
    outlined->SetEnabled(false);
    const auto without = middle();
    EXPECT_NE(seen, without);
    EXPECT_EQ(within, without);
}

TEST_F(CameraTest, DrawsIntoATextureWhileDisabled) {
    GraphicsDevice device(64, 64);
    AddSquare({0, 0, 1}, 0, {1, 0, 0});
    camera->SetEnabled(false);
    const auto target = std::make_shared<RenderTarget>(16, 16);
    camera->SetTarget(target);
    camera->DrawNow();
    EXPECT_EQ(target->Read(8, 8, 1, 1).pixels[0], 255);
}

TEST_F(CameraTest, DrawsIntoATextureWithoutAnExistingGraphicsDevice) {
    ASSERT_FALSE(GraphicsDevice::Current());
    AddSquare({0, 0, 1}, 0, {1, 0, 0});
    const auto target = std::make_shared<RenderTarget>(16, 16);
    camera->SetTarget(target);
    camera->DrawNow();
    EXPECT_EQ(target->Read(8, 8, 1, 1).pixels[0], 255);
    EXPECT_NO_THROW(GraphicsDevice(8, 8)) << "the automatically created device was not replaced";
}

TEST_F(CameraTest, ShowsTheSameAfterTheGraphicsDeviceWasRecreated) {
    Device::Current().screen.SetResolution(200, 100);
    AddSquare({0, 0, 5}, 0, {1, 0, 0})->GetMaterial()->SetMainTexture(MakeAsset<Texture>());
    const auto canvas =
        SceneObject::Create("Canvas", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
    const auto label = SceneObject::CreateWith<Label>("Label", canvas->GetTransform());
    RectangleOf(*label).SetDock(Dock::Fill);
    label->SetFontSize(400);
    label->SetText("Lost");
    const auto draw = [&] {
        const GraphicsDevice device(200, 100);
        Frame();
        return device.Screen().Read().pixels;
    };
    const auto before = draw();
    EXPECT_EQ(draw(), before);
}
