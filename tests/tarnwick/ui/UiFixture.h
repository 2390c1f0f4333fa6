#pragma once

#include <cstdlib>

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/CanvasFixture.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Scene.h"
#include "engine/text/Localization.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/ui/Dialog.h"

namespace Vornhelm::Tarnwick {

/// A canvas of 1920 × 1080 units on a screen of 960 × 540 pixels, in a world in which the game has started.
class UiTest : public CanvasTest {
  protected:
    UiTest() {
        world.RunStartUps();
        if (const char* const language = std::getenv("TEXTS")) Localization::SetLanguage(language);
    }

    /// Returns the number of click sounds since the last call.
    static int TakeClicks() {
        auto& audio = AudioSystem::Current();
        int clicks = 0;
        for (const AudioSystem::Record& record : audio.Records()) clicks += record.sound == "Click";
        audio.ClearRecords();
        return clicks;
    }

    static std::vector<Ref<Dialog>> OpenDialogs() { return SceneObject::FindAllAnywhere<Dialog>(); }

    /// Runs until the task has ended, and returns its result or throws its error.
    template <class T>
    T Finish(const Task<T>& task) {
        EXPECT_TRUE(RunUntil([&] { return task.IsCompleted(); }));
        return task.GetResult();
    }

    /// Copies a template from assets/, and returns the first T in it.
    template <class T>
    Ref<T> AddTemplate(const std::string& path) {
        return Copy(Assets::Load<T>(path), Ref<Transform>(root));
    }

    /// Loads a screen of the menu, and places it as the menu does. Call
    /// `world.SetSceneReader(ReadSceneFile)` first.
    template <class Tab>
    Ref<Tab> LoadTab(const char* scene) {
        Scene::LoadAdditive(scene);
        for (int i = 0; i < 100 && !Scene::IsLoaded(scene); i++) Frame();
        const Ref<Tab> tab = SceneObject::FindAnywhere<Tab>();
        tab->GetTransform()->SetParent(root, false);
        return tab;
    }

    /// Returns a descendant of an object by its path.
    static Ref<Transform> FindDescendant(const Component& object, const std::string& path) {
        Ref<Transform> at = object.GetTransform();
        for (const std::string& name : Split(path, "/")) at = at->FindChild(name);
        return at;
    }

    /// Expects that no text of the object and its descendants is cut off with "…".
    static void ExpectWholeTexts(const Component& object) {
        for (const Ref<Label>& label : object.GetObject()->FindAllInDescendants<Label>()) {
            const size_t letters = TextLayout(label->Text(), {}, {10000, 100}).Glyphs().size();
            EXPECT_EQ(label->Layout().Glyphs().size(), letters) << label->Text();
        }
    }

    /// If PICTURES is set to a folder, saves pictures there of the screen as seen on a usual phone, a wide
    /// one, a tablet and half of a desktop's screen. TEXTS=Spanish makes them Spanish; tests that read texts
    /// then fail. Open menus are only in the first picture: they close when the screen's shape changes.
    void TakePicture(const std::string& name) {
        const char* const folder = std::getenv("PICTURES");
        if (!folder) return;
        Screen& screen = Device::Current().screen;
        const int formerWidth = screen.width, formerHeight = screen.height;
        for (const auto& [width, shape] :
             {std::pair(1280, ""), {1600, "-20x9"}, {960, "-4x3"}, {640, "-8x9"}}) {
            SetScreen(width, 720);
            GraphicsDevice device(width, 720);
            Frame(2);
            WritePictureFile(std::string(folder) + "/" + name + shape + ".png", device.Screen().Read());
        }
        SetScreen(formerWidth, formerHeight);
        Frame();
    }
};

}  // namespace Vornhelm::Tarnwick
