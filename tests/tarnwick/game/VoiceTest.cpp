#include "engine/audio/Microphone.h"
#include "engine/scene/Clock.h"
#include "tarnwick/game/voice/VoiceAvatar.h"
#include "tarnwick/game/voice/VoiceManager.h"
#include "tarnwick/game/voice/VoicePlayer.h"
#include "tarnwick/game/voice/VoiceRecorder.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/room/RoomFixture.h"

namespace Vornhelm::Tarnwick::Voice {
namespace {

using Game::PlayerProps;
using Game::Team;

Samples Equal(int count, float value = 0.5f) {
    return Samples(static_cast<size_t>(count), value);
}

TEST(VoiceSamples, FitIntoSixteenBits) {
    const Samples said{0, 0.5f, -0.5f, 1, -1, 7, -7, NAN};
    const Bytes sent = EncodeSamples(said);
    EXPECT_EQ(sent.size(), 2 * said.size());
    EXPECT_EQ(sent[2] | sent[3] << 8, 0x4000);
    const float most = 32767 / 32768.0f;
    EXPECT_EQ(DecodeSamples(sent), (Samples{0, 0.5f, -0.5f, most, -1, most, -1, 0}));
    EXPECT_EQ(DecodeSamples(EncodeSamples(Equal(MaxDelay))).size(), size_t(MaxDelay));
    EXPECT_THROW(DecodeSamples(EncodeSamples(Equal(MaxDelay + 1))), ArgumentError);
}

/// Gives as many samples as a test wants, numbered so that each can be recognised.
struct CountingInput : Microphone::Input {
    int left = 0, last = 0;
    size_t Read(std::span<float> samples, int) override {
        const size_t count =
            std::min(samples.size(), size_t(std::exchange(left, std::max(0, left - int(samples.size())))));
        for (float& sample : samples.first(count)) sample = float(++last);
        return count;
    }
};

class VoiceSoundTest : public GameTest {
  protected:
    ~VoiceSoundTest() override { Microphone::SetInput(nullptr); }

    /// Returns how much is heard in that many frames: the sum of all samples at the voice's sample rate.
    float Hear(int frames) {
        float sum = 0;
        for (int i = 0; i < frames; i++) {
            std::vector<float> output(2 * Mixer::Frequency / 60);
            AudioSystem::Current().GetMixer().Render(output);
            for (const float sample : output) sum += sample;
            Frame();
        }
        return sum * SampleRate / Mixer::Frequency / 2 / AudioSystem::Current().ListenerVolume();
    }
};

TEST_F(VoiceSoundTest, TheRecorderReturnsNewSamplesOnce) {
    const auto input = std::make_shared<CountingInput>();
    Microphone::SetInput(input);
    const auto recorder = SceneObject::CreateWith<VoiceRecorder>("Recorder");
    const auto record = [&](int count) {
        input->left = count;
        const Samples samples = recorder->GetSamples();
        return samples.empty() ? std::pair(0.0f, 0.0f) : std::pair(samples.front(), samples.back());
    };
    EXPECT_EQ(record(100), std::pair(0.0f, 0.0f)) << "recorded while nobody speaks";
    recorder->StartSpeaking();
    EXPECT_EQ(record(500), std::pair(1.0f, 500.0f));
    EXPECT_EQ(record(1599), std::pair(501.0f, 2099.0f));
    EXPECT_EQ(record(1600), std::pair(3699.0f - PacketSize + 1, 3699.0f))
        << "did not skip to the last packet after a delay";
    for (int i = 0; i < 10; i++) record(1000);
    EXPECT_EQ(record(10), std::pair(13700.0f, 13709.0f))
        << "wrong samples after the buffer has wrapped around";
    recorder->GetObject()->SetActive(false);
    EXPECT_FALSE(Microphone::IsRecording()) << "still recording for an inactive recorder";
}

TEST_F(VoiceSoundTest, PlaybackBuffersSomeSoundFirstAndRepeatsNothing) {
    const auto player = SceneObject::CreateWith<VoicePlayer>("Player");
    player->CreateSource();
    for (int i = 0; i < 3; i++) player->Play(Equal(PacketSize));
    EXPECT_EQ(Hear(6), 0) << "started without a buffer for late packets";
    float heard = 0;
    for (int i = 0; i < 30; i++) {
        player->Play(Equal(PacketSize));
        heard += Hear(4);
    }
    const float said = 0.5f * 33 * PacketSize;
    heard += Hear(12);
    EXPECT_NEAR(heard, said, 0.05f * said);
    EXPECT_EQ(Hear(60), 0) << "speech from a second ago is heard again";

    // Playback that is far behind skips some samples.
    for (int i = 0; i < 10; i++) player->Play(Equal(PacketSize));
    EXPECT_NEAR(Hear(60), 0.5f * MaxDelay, 50);
}

TEST_F(VoiceSoundTest, SpeechThatEndsAtTheEndOfTheRingIsHeardOnce) {
    const auto player = SceneObject::CreateWith<VoicePlayer>("Player");
    player->CreateSource();
    float heard = 0;
    for (int left = RingSize - 7; left > 0; left -= PacketSize) {
        player->Play(Equal(std::min(left, PacketSize)));
        heard += Hear(4);
    }
    std::vector<float> output(Mixer::Frequency / 60);  // frames are not aligned with packets
    AudioSystem::Current().GetMixer().Render(output);
    heard += Hear(90);
    EXPECT_LT(heard, 0.55f * RingSize);
}

/// The local player is a guard who hears their team.
class VoiceTest : public RoomTest {
  protected:
    void SetUp() override {
        RoomTest::SetUp();
        EnterRoom("room");
        LetIn(guest);
        ChooseTeam(Team::Ct);  // before the game creates its voice, which would take `guest.object`
        Settings::AudioSettingsStore::Instance().Settings()->VoiceChat = true;
        RoomService::Client().SetObjectPool(&pool);
        voices->Initialize(pool);
        PlayerProps::SetTeam(RoomService::Client().LocalPlayer(), Team::Ct);
        voices->UpdateVoiceGroups();
        speaker = RoomService::Players().back();
        voices->AddPlayerStartedSpeaking([this](const RoomPlayer&) { events += "+"; });
        voices->AddPlayerStoppedSpeaking([this](const RoomPlayer&) { events += "-"; });
    }

    void ChooseTeam(Team team) {
        guest.client.SetPlayerProperties(guest.client.LocalPlayer(), {{PlayerProps::TeamKey, team}});
        ReceiveFrom(guest);
    }
    /// Creates the guest's voice in one of the groups.
    void GiveVoice(uint8_t group) {
        voice = static_cast<Guest::Object*>(
            guest.client.Instantiate("VoiceAvatar", Vector3::Zero, Quaternion::Identity, group));
        voice->SetStreaming(true);
    }
    void Say(int count) { voice->said = {EncodeSamples(Equal(count))}; }
    /// Returns "+" when the guest next starts to speak, "-" when the guest stops, and "" if nothing happens.
    std::string NextEvent(float seconds = 20) {
        const float start = Clock::Time();
        PlayUntil(guest, [&] { return !events.empty() || Clock::Time() > start + seconds; });
        return std::exchange(events, "");
    }
    /// Does the same, but waits only for a few packets.
    std::string ImmediateEvent() { return NextEvent(0.5f); }

    NetworkObjectPool pool;
    Guest guest;
    Guest::Object* voice = nullptr;
    Ref<VoiceManager> voices = VoiceManager::Instance();
    RoomPlayer speaker;
    std::string events;
};

TEST_F(VoiceTest, SpeakingEndsWhenTheVoiceIsSilentMutedOrGone) {
    GiveVoice(45);
    EXPECT_EQ(ImmediateEvent(), "");
    Say(500);
    EXPECT_EQ(NextEvent(), "+");
    EXPECT_TRUE(voices->IsSpeaking(speaker));
    voices->Mute(speaker);
    EXPECT_EQ(NextEvent(), "-");
    EXPECT_EQ(ImmediateEvent(), "");
    EXPECT_FALSE(voices->IsSpeaking(speaker));
    voices->Unmute(speaker);
    EXPECT_EQ(NextEvent(), "+");
    Say(0);
    EXPECT_EQ(NextEvent(), "-");
    Say(500);
    EXPECT_EQ(NextEvent(), "+");
    voice->SetGroup(46);
    EXPECT_EQ(NextEvent(), "-") << "still heard after a change to the other team";
    voice->SetGroup(45);
    EXPECT_EQ(NextEvent(), "+");
    guest.client.Destroy(*voice);
    EXPECT_EQ(NextEvent(), "-");
}

TEST_F(VoiceTest, LostPacketsCauseNoPauses) {
    GiveVoice(45);
    Say(500);
    EXPECT_EQ(NextEvent(), "+");
    const auto avatar = SceneObject::FindAnywhere<VoiceAvatar>();
    std::vector<float> output(2 * Mixer::Frequency / 15);
    int pauses = 0;
    for (uint32_t number = 1000; number < 1060; number++) {
        const bool isLost = number % 5 == 0;
        if (!isLost) {
            avatar->ReadStream({EncodeSamples(Equal(PacketSize))}, {.sender = speaker, .number = number});
        }
        AudioSystem::Current().GetMixer().Render(output);
        Frame();
        pauses += number > 1010 && output.back() == 0;
    }
    EXPECT_EQ(pauses, 0);
}

TEST_F(VoiceTest, PlayersMutedOnTheFinalScoreboardAreNotHeard) {
    GiveVoice(45);
    Say(500);
    EXPECT_EQ(NextEvent(), "+");
    // The final scoreboard shows copies of the players, as they were at the end.
    voices->Mute(std::make_shared<Realtime::Player>(speaker->ActorNumber(), false));
    EXPECT_EQ(NextEvent(), "-");
    EXPECT_EQ(ImmediateEvent(), "");
}

TEST_F(VoiceTest, OpponentsWhoSpeakToEverybodyAreNotHeard) {
    GiveVoice(0);
    Say(500);
    EXPECT_EQ(NextEvent(), "+");
    ChooseTeam(Team::Tr);
    EXPECT_EQ(NextEvent(), "-");
    EXPECT_EQ(ImmediateEvent(), "");
}

TEST_F(VoiceTest, SpeakingEndsWhenTheMicrophoneTurnsOutToBeMissing) {
    struct Missing : Microphone::Input {
        bool isAvailable = true;
        size_t Read(std::span<float>, int) override { return 0; }
        bool IsAvailable() const override { return isAvailable; }
    };
    const auto input = std::make_shared<Missing>();
    Microphone::SetInput(input);
    const RoomPlayer& local = RoomService::Client().LocalPlayer();
    voices->StartSpeaking();
    Frame();
    EXPECT_TRUE(voices->IsSpeaking(local));
    input->isAvailable = false;
    Frame();
    EXPECT_FALSE(voices->IsSpeaking(local));
    voices->StopSpeaking();
    Microphone::SetInput(nullptr);
}

TEST_F(VoiceTest, InvalidVoiceDataIsNotHeard) {
    GiveVoice(45);
    using Realtime::List;
    for (const List& nonsense :
         {List{}, List{1}, List{EncodeSamples(Equal(1600))}, List{EncodeSamples(Equal(5)), 1}}) {
        voice->said = nonsense;
        EXPECT_EQ(ImmediateEvent(), "");
    }
    Say(500);
    EXPECT_EQ(NextEvent(), "+");
    EXPECT_FALSE(Journal::TakeErrors().empty());
}

TEST_F(VoiceTest, TheSettingsSwitchVoiceChatOnAndOff) {
    const auto hasVoice = [&] {
        return bool(guest.client.FindView(guest.others.empty() ? guest.object.ViewId()
                                                               : guest.others.back().ViewId()));
    };
    EXPECT_TRUE(PlayUntil(guest, hasVoice));
    std::string told;
    voices->SetEnabledChangedHandler([&](bool isEnabled) { told += isEnabled ? "on " : "off "; });
    auto& store = Settings::AudioSettingsStore::Instance();
    for (const bool isOn : {false, false, true}) {
        auto settings = std::make_shared<Settings::Audio::AudioSettings>();
        settings->VoiceChat = isOn;
        voices->StartRoutine(store.ApplySettingsRoutine(settings));
        EXPECT_EQ(voices->IsEnabled(), isOn);
        EXPECT_TRUE(PlayUntil(guest, [&] { return hasVoice() == isOn; }));
    }
    EXPECT_EQ(told, "off on ");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Voice
