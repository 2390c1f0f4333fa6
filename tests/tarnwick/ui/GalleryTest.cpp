#include <cstdlib>

#include "engine/canvas/CanvasFixture.h"
#include "engine/canvas/ClipArea.h"
#include "engine/canvas/Touchable.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/scene/Templates.h"

namespace Engine {
namespace {

/// The gallery shows all templates of the theme. With PICTURES set to a folder, the tests leave what they see
/// there.
class GalleryTest : public WorldTest {
  protected:
    GalleryTest() {
        world.SetSceneReader(ReadSceneFile);
        Scene::Load("Gallery");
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
    const Vector2 shapes[] = {{1024, 768}, {1280, 720}, {2340, 1080}, {2520, 1080}};
    for (const Vector2 shape : shapes) {
        Device::Current().screen.SetResolution(int(shape.x), int(shape.y));
        Frame(2);
        const CanvasSystem& canvases = world.System<CanvasSystem>();
        for (const Ref<Touchable>& widget : SceneObject::FindAllAnywhere<Touchable>()) {
            if (widget->GetObject()->FindInAncestors<ClipArea>()) continue;  // scrolls into view
            const RectTransform& rectangle = RectangleOf(*widget);
            EXPECT_GE(rectangle.Height(), 110) << widget->Name();
            const Ref<SceneObject> hit = canvases.ObjectAt(rectangle.ScreenRect().Center());
            EXPECT_TRUE(hit && hit->FindInAncestors<Touchable>() == widget)
                << widget->Name() << " at " << ToText(shape);
        }
        TakePicture("Gallery-" + ToText(int(shape.x)));
    }
    SceneObject::FindAnywhere<Canvas>()->GetTransform()->FindChild("Dialog")->GetObject()->SetActive(true);
    TakePicture("Dialog");
}

}  // namespace
}  // namespace Engine
