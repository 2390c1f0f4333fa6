#include <cstdlib>

#include "engine/canvas/CanvasFixture.h"
#include "engine/canvas/ClipArea.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/TextInput.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/scene/Templates.h"

namespace Engine {
namespace {

/// The galleries show the widgets and the parts that screens are built from. If PICTURES is set to a folder,
/// the tests save pictures of them there.
class GalleryTest : public WorldTest {
  protected:
    GalleryTest() { world.SetSceneReader(ReadSceneFile); }

    void SetScreen(Vector2 size, const Rect& safeArea = {0, 0, 1, 1}) {
        Device::Current().screen.SetResolution(int(size.x), int(size.y));
        Device::Current().screen.safeArea = safeArea;
        Frame(2);
    }
    void TakePicture(const std::string& name) {
        const char* const folder = std::getenv("PICTURES");
        if (!folder) return;
        const Screen& screen = Device::Current().screen;
        GraphicsDevice device(screen.width, screen.height);
        Frame(2);
        WritePictureFile(std::string(folder) + "/" + name + ".png", device.Screen().Read());
    }
};

TEST_F(GalleryTest, EveryWidgetIsWithinReachOnEveryScreen) {
    for (const std::string scene : {"Gallery", "GalleryParts"}) {
        Scene::Load(scene);
        for (const Vector2 shape : {Vector2{1024, 768}, {1280, 720}, {2340, 1080}, {2520, 1080}}) {
            const Rect safeArea{0.04f, 0.03f, 0.94f, 0.97f};  // a notch on the left, a bar below
            SetScreen(shape, safeArea);
            const Rect safe{safeArea.x * shape.x, safeArea.y * shape.y, safeArea.width * shape.x + 1,
                            safeArea.height * shape.y + 1};
            const CanvasSystem& canvases = world.System<CanvasSystem>();
            for (const Ref<Touchable>& widget : SceneObject::FindAllAnywhere<Touchable>()) {
                if (widget->GetObject()->FindInAncestors<ClipArea>()) continue;  // scrolls into view
                const std::string what = scene + "/" + widget->Name() + " at " + ToText(shape);
                const RectTransform& rectangle = RectangleOf(*widget);
                EXPECT_GE(rectangle.Height(), 110) << what;
                const Rect place = rectangle.ScreenRect();
                EXPECT_TRUE(safe.Contains(place.Min()) && safe.Contains(place.Max())) << what;
                const Ref<SceneObject> hit = canvases.ObjectAt(place.Center());
                EXPECT_TRUE(hit && hit->FindInAncestors<Touchable>() == widget) << what;
            }
            SetScreen(shape);
            TakePicture(scene + "-" + ToText(int(shape.x)));
        }
    }
}

TEST_F(GalleryTest, ADialogCoversEverythingBehindIt) {
    Scene::Load("Gallery");
    SetScreen({1280, 720});
    const Ref<Transform> dialog = SceneObject::FindAnywhere<Canvas>()->GetTransform()->FindChild("Dialog");
    dialog->GetObject()->SetActive(true);
    const CanvasSystem& canvases = world.System<CanvasSystem>();
    for (const Vector2 point : {Vector2{5, 5}, {640, 360}, {1270, 700}}) {
        EXPECT_TRUE(canvases.ObjectAt(point)->GetTransform()->IsChildOf(dialog));
    }
    TakePicture("Dialog");
}

TEST_F(GalleryTest, PasswordFieldsShowDots) {
    Scene::Load("Gallery");
    SetScreen({1280, 720});
    const Ref<SceneObject> field = SceneObject::Find("Password");
    const auto input = field->GetComponent<TextInput>();
    const auto label = field->GetTransform()->FindChild("Text")->FindChild("Line")->GetComponent<Label>();
    input->Focus();
    Input::FeedText("ñ");
    Frame(2);
    EXPECT_EQ(input->Text(), "secretñ");
    EXPECT_EQ(label->Text(), "•••••••");
    input->SetMasked(false);
    EXPECT_EQ(label->Text(), "secretñ");
}

}  // namespace
}  // namespace Engine
