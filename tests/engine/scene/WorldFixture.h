#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "engine/runtime/Journal.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace Engine {

/// A world for a test. The test fails if it leaves errors in the journal.
class WorldTest : public testing::Test {
  protected:
    void Frame(int count = 1, float seconds = 1.0f / 60) {
        for (int i = 0; i < count; i++) world.RunFrame(seconds);
    }

    /// Runs frames until the condition holds. Gives up after 30 s, but not before 600 frames: even on a busy
    /// machine, ten seconds have to pass in the game.
    bool RunUntil(const std::function<bool()>& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        for (int frames = 0; !condition(); frames++) {
            if (frames >= 600 && std::chrono::steady_clock::now() > end) return false;
            Frame();
            if (!condition()) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return true;
    }

    /// Writes a stored field, as a scene file would.
    template <class Value>
    static void SetField(const Ref<Component>& component, std::string_view name, const Value& value) {
        const Field* const field = component->GetType().FindField(name);
        ASSERT_TRUE(field && field->type == &ValueTypeOf<Value>()) << name;
        *static_cast<Value*>(field->In(dynamic_cast<void*>(component.Get()))) = value;
    }

    /// Scenes by name, created by code instead of files.
    std::map<std::string, std::function<void()>> scenes;

    WorldTest() {
        Journal::TakeErrors();
        world.SetSceneReader([this](const std::string& name, World&, const std::shared_ptr<Scene>&) {
            if (!scenes.contains(name)) throw ResourceNotFoundError("no scene " + name);
            scenes[name]();
        });
    }
    void TearDown() override {
        for (const std::string& error : Journal::TakeErrors()) ADD_FAILURE() << "recorded: " << error;
    }

    World world;
};

}  // namespace Engine
