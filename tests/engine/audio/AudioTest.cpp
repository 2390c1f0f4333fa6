#include <SDL.h>

#include <chrono>
#include <thread>

#include "engine/audio/AudioSource.h"
#include "engine/audio/Microphone.h"
#include "engine/data/Files.h"
#include "engine/scene/AssetFixture.h"

using namespace Engine;

namespace {

/// Returns a clip of equal samples, which are easy to recognise in the mix.
std::shared_ptr<AudioClip> Constant(float value, int samples, int frequency = Mixer::Frequency) {
    auto clip = std::make_shared<AudioClip>("constant", samples, 1, frequency);
    clip->SetData(std::vector<float>(size_t(samples), value), 0);
    return clip;
}

std::vector<float> Render(Mixer& mixer, int frames) {
    std::vector<float> output(size_t(frames) * 2);
    mixer.Render(output);
    return output;
}

Bytes MakeWav(int samples) {
    Bytes wav;
    const auto add = [&](std::string_view text) { wav.insert(wav.end(), text.begin(), text.end()); };
    const auto number = [&](uint32_t value, int bytes) {
        for (int i = 0; i < bytes; i++) wav.push_back(uint8_t(value >> (8 * i)));
    };
    add("RIFF");
    number(uint32_t(36 + samples * 2), 4);
    add("WAVEfmt ");
    number(16, 4), number(1, 2), number(1, 2), number(8000, 4), number(16000, 4), number(2, 2), number(16, 2);
    add("data");
    number(uint32_t(samples * 2), 4);
    for (int i = 0; i < samples; i++) number(0x4000, 2);
    return wav;
}

class Audio : public AssetTest {
  protected:
    AudioSystem& system = AudioSystem::Current();
    std::string Sounds() {
        std::string text;
        for (const auto& record : system.Records()) {
            text += (record.kind == AudioSystem::Record::Kind::Started ? "+" : "-") + record.sound + " ";
        }
        system.ClearRecords();
        return text;
    }
    /// Whether the audio device plays a sound to its end.
    bool IsHeard() {
        using Clock = std::chrono::steady_clock;
        const Mixer::Voice voice = system.GetMixer().Start({.clip = Constant(0.5f, 100), .sound = {}});
        const auto end = Clock::now() + std::chrono::seconds(30);
        while (system.GetMixer().IsPlaying(voice) && Clock::now() < end) {
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return !system.GetMixer().IsPlaying(voice);
    }
};

}  // namespace

TEST(AudioClip, ReadsWavFilesAndRejectsTruncatedOnes) {
    const Bytes wav = MakeWav(4000);
    const auto clip = AudioClip::FromWav(wav);
    EXPECT_EQ(clip->Length(), 0.5f);
    EXPECT_EQ(clip->At(17, 0), 0.5f);
    for (const size_t size : {0, 11, 30, 43}) {
        EXPECT_THROW(AudioClip::FromWav(ByteView(wav).first(size)), ArgumentError) << size;
    }
}

TEST(AudioClip, WritingAndReadingWrapAroundAtTheEnd) {
    AudioClip clip("ring", 4, 1, 8000);
    clip.SetData(std::vector<float>{1, 2, 3}, 3);
    std::vector<float> read(5);
    clip.GetData(read, 2);
    EXPECT_EQ(read, (std::vector<float>{0, 1, 2, 3, 0}));
}

TEST(Mixer, RepetitionsAreExactToTheSampleAndRingOut) {
    Mixer mixer;
    const auto voice =
        mixer.Start({.clip = Constant(0.5f, 100), .sound = {}, .loops = false, .interval = 0.01f});
    const auto output = Render(mixer, 1500);  // repeats every 480 samples
    for (const int frame : {0, 99, 480, 579, 960, 1059, 1440})
        EXPECT_EQ(output[size_t(frame) * 2], 0.5f) << frame;
    for (const int frame : {100, 479, 580, 1060, 1439}) EXPECT_EQ(output[size_t(frame) * 2], 0) << frame;
    mixer.Release(voice);
    EXPECT_EQ(Render(mixer, 1500)[0], 0.5f);
    EXPECT_EQ(mixer.VoiceCount(), 0);
}

TEST(Mixer, AVoiceThatNeverPlayedIsNotARepetition) {
    Mixer mixer;
    mixer.Start({.clip = Constant(0.5f, 2000), .sound = {}, .loops = false, .interval = 0.01f});
    Render(mixer, 960);
    const int voices = mixer.VoiceCount();
    EXPECT_FALSE(mixer.IsPlaying(0));
    mixer.Stop(0);
    EXPECT_EQ(mixer.VoiceCount(), voices);
}

TEST(Mixer, MixesClipsAndFadesOutLoops) {
    Mixer mixer;
    const auto loop =
        mixer.Start({.clip = Constant(0.25f, 10, 24000), .sound = {}, .loops = true, .interval = 0});
    mixer.Start({.clip = Constant(0.5f, 50), .sound = {}, .loops = false, .interval = 0});
    const auto output = Render(mixer, 100);
    EXPECT_EQ(output[20], 0.75f);
    EXPECT_EQ(output[150], 0.25f);
    mixer.Stop(loop, 0.001f);
    EXPECT_EQ(Render(mixer, 100).back(), 0);
    EXPECT_FALSE(mixer.IsPlaying(loop));
}

TEST_F(Audio, PreparedEventsNoLongerNeedTheirFiles) {
    WriteFile(folder + "/Sounds/Clip.wav", MakeWav(800));
    Write("Sounds/Bell.yaml", "type: SoundEvent\n_layers: [{_clips: [./Clip]}]\n");
    const auto preparing = system.Prepare("Bell");
    ASSERT_TRUE(RunUntil([&] { return preparing->IsDone(); }));
    std::filesystem::remove(folder + "/Sounds/Clip.wav");
    system.CreateInstance("Bell")->Start();
    EXPECT_EQ(system.GetMixer().VoiceCount(), 1);
}

TEST_F(Audio, EventsFollowTheirParameters) {
    WriteFile(folder + "/Sounds/Clip.wav", MakeWav(800));
    Write("Sounds/Gun.yaml", R"(
type: SoundEvent
_layers:
  - {_clips: [./Clip], _while: [{_parameter: stop, _from: 0, _to: 0}], _interval: 0.02}
  - {_clips: [./Clip], _while: [{_parameter: stop, _from: 1, _to: 1}]}
)");
    const auto gun = system.CreateInstance("Gun");
    gun->Start();
    Frame(2);
    EXPECT_EQ(system.GetMixer().VoiceCount(), 1);
    gun->SetParameter("stop", 1);
    Frame();
    EXPECT_EQ(system.GetMixer().VoiceCount(), 2) << "the last shot was cut off, or the tail is missing";
    Render(system.GetMixer(), Mixer::Frequency);
    Frame();
    EXPECT_FALSE(gun->IsPlaying());
    EXPECT_EQ(Sounds(), "+Gun ");
    gun->Start();
    Frame();
    EXPECT_EQ(system.GetMixer().VoiceCount(), 1);
    Render(system.GetMixer(), Mixer::Frequency);
    Frame();
    EXPECT_FALSE(gun->IsPlaying()) << "the parameter was not kept, so the gun fires again";
    gun->Stop();
    gun->Release();
    gun->Release();
    gun->Start();
    EXPECT_EQ(system.GetMixer().VoiceCount(), 0);
}

TEST_F(Audio, TheIntervalOfRepeatedSoundsCanBeSet) {
    WriteFile(folder + "/Sounds/Clip.wav", MakeWav(10));
    Write("Sounds/Gun.yaml", "type: SoundEvent\n_layers: [{_clips: [./Clip], _interval: 0.02}]\n");
    Write("Sounds/Bell.yaml", "type: SoundEvent\n_layers: [{_clips: [./Clip]}]\n");
    const auto starts = [&](const std::string& path, float interval) {
        const auto sound = system.CreateInstance(path);
        if (interval > 0) sound->SetParameter("interval", interval);
        sound->Start();
        int count = 0;
        for (int i = 0; i < 100; i++) {  // 0.01 s each
            const auto output = Render(system.GetMixer(), Mixer::Frequency / 100);
            count += std::ranges::any_of(output, [](float value) { return value != 0; });
        }
        sound->Stop();
        return count;
    };
    EXPECT_EQ(starts("Gun", 0), 50);
    EXPECT_EQ(starts("Gun", 0.1f), 10);
    EXPECT_EQ(starts("Bell", 0), 1);
    system.CreateInstance("Bell")->SetParameter("interval", 0.1f);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u) << "a sound that is not repeated accepted an interval";
}

TEST_F(Audio, ReleasedSoundsPlayToTheirEndAndAreFreed) {
    WriteFile(folder + "/Sounds/Clip.wav", MakeWav(800));
    Write("Sounds/Shot.yaml", "type: SoundEvent\n_layers: [{_clips: [./Clip]}]\n");
    auto shot = system.CreateInstance("Shot");
    shot->Start();
    shot->Release();
    const std::weak_ptr<SoundInstance> kept = std::exchange(shot, nullptr);
    Frame();
    EXPECT_EQ(system.GetMixer().VoiceCount(), 1);
    Render(system.GetMixer(), Mixer::Frequency);
    Frame();
    EXPECT_TRUE(kept.expired());
}

TEST_F(Audio, UnknownEventsAndBusesAreReported) {
    const auto nothing = system.CreateInstance("Nothing");
    nothing->SetParameter("x", 1);
    nothing->Start();
    system.SetBusVolume("Voices", 1);
    EXPECT_EQ(Sounds(), "");
    EXPECT_EQ(Journal::TakeErrors().size(), 2u);
}

TEST_F(Audio, SourcesPlayOneClipAndAnyNumberOfOneShots) {
    const auto object = SceneObject::Create("speaker");
    object->SetActive(false);
    const auto source = object->AddComponent<AudioSource>();
    source->SetClip(Constant(0.1f, 48000));
    object->SetActive(true);
    EXPECT_TRUE(source->IsPlaying()) << "it did not play on creation";
    source->Play();
    source->PlayOneShot(Constant(0.1f, 100));
    EXPECT_EQ(system.GetMixer().VoiceCount(), 2);
    Render(system.GetMixer(), 480);
    EXPECT_EQ(source->TimeSamples(), 480);
    source->SetTimeSamples(40000);
    Render(system.GetMixer(), 100);
    EXPECT_EQ(source->TimeSamples(), 40100);
    source->SetTimeSamples(50000);
    EXPECT_EQ(source->TimeSamples(), 47999) << "the position was not limited to the clip";
    object->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(Audio, SoundsOnTheRightAreLouderThereAndFarOnesAreSilent) {
    const auto unheard = system.Spatialize({0, 0, 1}, 2, 40);
    EXPECT_EQ(unheard.left + unheard.right, 0) << "it was heard without a listener";
    const auto ears = SceneObject::CreateWith<AudioListener>("ears");
    ears->GetTransform()->SetLocalEulerAngles({0, 90, 0});  // looks along x, so that -z is to the right
    const auto right = system.Spatialize({0, 0, -5}, 2, 40);
    EXPECT_GT(right.right, 2 * right.left);
    EXPECT_GT(right.left, 0);
    const auto far = system.Spatialize({41, 0, 0}, 2, 40);
    EXPECT_EQ(far.left + far.right, 0);
    for (const float nowhere : {1e25f, NAN}) {  // as other players may send it
        const auto none = system.Spatialize({nowhere, 0, 0}, 2, 40);
        EXPECT_EQ(none.left + none.right, 0) << nowhere;
    }
    EXPECT_GT(system.Spatialize({-5, 0, 0}, 2, 40).muffling, system.Spatialize({5, 0, 0}, 2, 40).muffling);
}

TEST(Microphone, StartsAgainWhenItsClipIsFull) {
    struct Voice : Microphone::Input {
        size_t left = 12000;
        size_t Read(std::span<float> samples, int) override {
            const size_t count = std::min(left, samples.size());
            std::fill_n(samples.begin(), count, 0.5f);
            left -= count;
            return count;
        }
    };
    Microphone::SetInput(std::make_shared<Voice>());
    const auto clip = Microphone::Start(1, 8000);
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->Samples(), 8000);
    EXPECT_EQ(Microphone::Position(), 4000);
    EXPECT_EQ(clip->At(3999, 0), 0.5f);
    Microphone::End();
    EXPECT_FALSE(Microphone::IsRecording());
    Microphone::SetInput(nullptr);
}

TEST_F(Audio, SoundsEndWithoutAnAudioDevice) {
    const Mixer::Voice voice = system.GetMixer().Start({.clip = Constant(0.5f, 100), .sound = {}});
    Frame();
    EXPECT_TRUE(system.GetMixer().IsPlaying(voice));
    system.DiscardOutput();
    EXPECT_FALSE(system.GetMixer().IsPlaying(voice));
}

TEST(Microphone, CanBeRestartedImmediately) {
    using Clock = std::chrono::steady_clock;
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // like a phone, it allows only one recording at a time
    for (int i = 0; i < 20; i++) ASSERT_TRUE(Microphone::Start(1, 8000));
    int position = 0;
    for (const auto end = Clock::now() + std::chrono::seconds(30); position == 0 && Clock::now() < end;) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        position = Microphone::Position();
    }
    EXPECT_GT(position, 0);
    EXPECT_TRUE(Microphone::IsRecording());
    Microphone::End();
}

TEST_F(Audio, SoundStillPlaysAfterManyRecordings) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    system.OpenDevice();
    ASSERT_TRUE(system.HasDevice());
    for (int i = 0; i < 300; i++) ASSERT_TRUE(Microphone::Start(1, 8000));
    Microphone::End();
    EXPECT_TRUE(IsHeard());
}

TEST_F(Audio, AnotherAudioDeviceTakesOverWhenOneIsUnplugged) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    system.OpenDevice();
    ASSERT_TRUE(system.HasDevice());
    for (SDL_AudioDeviceID number = 1; number <= 16; number++) {  // one of them is the open one
        SDL_CloseAudioDevice(number);
        system.ReplaceDevice(number);
    }
    EXPECT_TRUE(IsHeard());
}
