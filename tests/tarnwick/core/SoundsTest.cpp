#include "engine/audio/AudioSystem.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"

using namespace Vornhelm::Tarnwick;

namespace {
class Sounds : public GameTest {};
}  // namespace

/// Every event of the game can be read, has clips in all of its layers, and sounds.
TEST_F(Sounds, AllEventsSound) {
    AudioSystem& system = AudioSystem::Current();
    int count = 0;
    for (const std::string& path : Assets::List("Sounds")) {
        const auto event = Assets::Load<SoundEvent>(path);
        if (!event) continue;
        count++;
        for (const SoundLayer& layer : event->Layers()) EXPECT_FALSE(layer._clips.empty()) << path;
        const auto instance = system.CreateInstance(path.substr(std::string("Sounds/").size()));
        if (event->HasParameter("element")) instance->SetParameter("element", 1);
        instance->Start();
        EXPECT_GT(system.GetMixer().VoiceCount(), 0) << path;
        instance->Stop();
        EXPECT_EQ(system.GetMixer().VoiceCount(), 0) << path;
    }
    EXPECT_EQ(count, 84);
}
