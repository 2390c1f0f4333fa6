#include "engine/drawing/ParticleSystem.h"

#include "engine/scene/AssetFixture.h"

using namespace Engine;

class ParticleSystemTest : public AssetTest {
  protected:
    Ref<ParticleSystem> Make(const std::string& settings) {
        Write("Puff.yaml", settings);
        return Copy(Assets::Load<ParticleSystem>("Puff"));
    }
};

TEST_F(ParticleSystemTest, PlaysUntilItsChildrenHaveNoParticlesLeft) {
    const auto puff = Make(
        "ParticleSystem: {_burst: 5, _duration: 0.1, _lifetime: [0.2, 0.2]}\n"
        "/Smoke: {ParticleSystem: {_burst: 1, _duration: 0.1, _lifetime: [0.5, 0.5]}}\n");
    EXPECT_FALSE(puff->IsPlaying());
    puff->Play();
    EXPECT_EQ(puff->ParticleCount(), 5);
    Frame(3, 0.1f);
    EXPECT_EQ(puff->ParticleCount(), 0);
    EXPECT_TRUE(puff->IsPlaying()) << "it ended before the smoke";
    Frame(3, 0.1f);
    EXPECT_FALSE(puff->IsPlaying());
}

TEST_F(ParticleSystemTest, StoppingEndsOnlyTheEmission) {
    const auto puff =
        Make("ParticleSystem: {_burst: 0, _rate: 100, _isLooping: yes, _lifetime: [0.3, 0.3]}\n");
    puff->Play();
    Frame(2, 0.1f);
    const int count = puff->ParticleCount();
    EXPECT_EQ(count, 20);
    puff->Stop();
    Frame(1, 0.05f);
    EXPECT_EQ(puff->ParticleCount(), count);
    EXPECT_TRUE(puff->IsPlaying());
    Frame(4, 0.1f);
    EXPECT_FALSE(puff->IsPlaying());
}
