#pragma once

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/CanvasFixture.h"
#include "engine/canvas/Label.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A canvas of 1920 × 1080 units on a screen of 960 × 540 pixels, in a world in which the game has started.
class UiTest : public CanvasTest {
  protected:
    UiTest() { world.RunStartUps(); }

    /// How many clicks have been heard since the last time.
    static int TakeClicks() {
        auto& audio = AudioSystem::Current();
        int clicks = 0;
        for (const AudioSystem::Record& record : audio.Records()) clicks += record.sound == "Click";
        audio.ClearRecords();
        return clicks;
    }

    /// A copy of a template of assets/; the first T in it.
    template <class T>
    Ref<T> AddTemplate(const std::string& path) {
        return Copy(Assets::Load<T>(path), Ref<Transform>(root));
    }

    /// Writes a stored field, as a scene file would.
    template <class Value>
    static void SetField(const Ref<Component>& component, std::string_view name, const Value& value) {
        const Field* const field = component->GetType().FindField(name);
        ASSERT_TRUE(field && field->type == &ValueTypeOf<Value>()) << name;
        *static_cast<Value*>(field->In(dynamic_cast<void*>(component.Get()))) = value;
    }
};

}  // namespace Vornhelm::Tarnwick
