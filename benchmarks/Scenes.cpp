#include <cstdlib>
#include <filesystem>

#include "Measure.h"
#include "engine/data/Files.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Templates.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace {

using namespace Engine;

int calls = 0;

class Ticker : public Component {
    REFLECTED(Ticker, Component)

  protected:
    void EachFrame() override { calls++; }
};
FIELDS(Ticker)

class Widget : public Component {
    REFLECTED(Widget, Component)
    std::string _text;
    Color _color;
    float _size = 0;
    Vector2 _offset;
    Ref<Widget> _next;
    std::vector<Ref<Transform>> _parts;
};
FIELDS(Widget, _text, _color, _size, _offset, _next, _parts)

class Frame : public Component {
    REFLECTED(Frame, Component)
    Color _color;
    int _border = 1;
};
FIELDS(Frame, _color, _border)

const Measure framePass("frame pass over 10,000 components", [] {
    World world;
    for (int i = 0; i < 10000; i++) SceneObject::CreateWith<Ticker>("ticker");
    world.RunFrame(0);

    struct Plain {
        virtual ~Plain() = default;
        virtual void Call() { calls++; }
    };
    std::vector<std::unique_ptr<Plain>> plain;
    for (int i = 0; i < 10000; i++) plain.push_back(std::make_unique<Plain>());
    return Result{.value = Microseconds([&] { world.RunFrame(0); }),
                  .unit = "us",
                  .yardstick = Microseconds([&] {
                      for (const auto& object : plain) object->Call();
                  }),
                  .limit = 3};
});

const Measure copying("copy 100 objects with 300 components", [] {
    World world;
    Ref<SceneObject> source;
    {
        const World::Building building(world, nullptr);
        source = SceneObject::Create("source");
        for (int i = 0; i < 99; i++) {
            const auto parent = i % 10 == 0 ? source->GetTransform() : source->GetTransform()->Child(i / 10);
            SceneObject::Create("part", parent);
        }
        for (const auto& part : source->FindAllInDescendants<Transform>(true)) {
            part->GetObject()->AddComponent<Widget>();
            part->GetObject()->AddComponent<Frame>();
        }
    }
    Ref<SceneObject> copy;
    const auto remove = [&] {
        Destroy(copy);
        world.RunFrame(0);
    };
    return Result{.value = Milliseconds([&] { copy = Copy(source); }, remove), .unit = "ms", .limit = 0.3};
});

/// Returns a screen with 250 buttons, each of two objects and eight lines.
std::string Screen() {
    std::string text = "Screen:\n  Widget: {_text: top}\n";
    for (int i = 0; i < 250; i++) {
        text += Format(R"(  /Button{0}:
    use: UI/Button
    text: Press the button {0}
    position: [{0}, 20, 0]
    Frame: {_color: 4FA3E0, _border: 2}
    Widget:
      _next: Button{1}
      _parts: [Label, ../Button{0}]
)",
                       i, (i + 1) % 250);
    }
    return text;
}

const Measure loading("load a screen of 500 objects, 2,000 lines", [] {
    std::string folder = (std::filesystem::temp_directory_path() / "bench-XXXXXX").string();
    if (!mkdtemp(folder.data())) throw FileError("cannot create a folder for the screen");
    WriteFile(folder + "/UI/Button.yaml",
              "values: {text: Label/Widget._text}\nFrame:\nWidget:\n/Label: {Widget: }\n");
    WriteFile(folder + "/scenes/Screen.yaml", Screen());
    Assets::SetFolder(folder);
    Result result{.unit = "ms", .limit = 20};
    {
        World world;
        result.value = Milliseconds([&] {
            Scene::Load("Screen");
            world.RunFrame(0);
        });
        if (SceneObject::FindAllAnywhere<Widget>().size() != 501) throw Error("the screen is incomplete");
    }
    std::filesystem::remove_all(folder);
    return result;
});

}  // namespace
