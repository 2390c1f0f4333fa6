#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <functional>
#include <thread>

#include "engine/runtime/Journal.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace Engine {

/// A world for a test. Errors that the test has not taken from the journal fail it.
class WorldTest : public testing::Test {
  protected:
    void Frame(int count = 1, float seconds = 1.0f / 60) {
        for (int i = 0; i < count; i++) world.RunFrame(seconds);
    }

    /// Runs frames until the condition holds, for a few seconds of real time at most.
    bool RunUntil(const std::function<bool()>& condition) {
        for (int i = 0; i < 500 && !condition(); i++) {
            Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(condition() ? 0 : 10));
        }
        return condition();
    }

    /// Scenes by name, made by code instead of files.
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
