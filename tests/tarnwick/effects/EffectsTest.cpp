#include "engine/audio/AudioSystem.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/effects/BulletTraceEmitter.h"
#include "tarnwick/effects/BulletTracer.h"
#include "tarnwick/effects/CharacterImpactsEmitter.h"
#include "tarnwick/effects/EffectsEmitters.h"
#include "tarnwick/effects/MuzzleFlashEmitter.h"
#include "tarnwick/effects/SurfaceImpactsEmitter.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/hit/HitData.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Effects;
using Settings::VideoSettingsStore;
using Settings::Video::QualityLevel;

namespace {

class EffectsTest : public GameTest {
  protected:
    void SetUp() override {
        GameTest::SetUp();
        VideoSettingsStore::Instance().SetEffectsQuality(QualityLevel::VeryLow);
        const auto camera = Copy(Assets::Load<SceneObject>(Player::PlayerPaths::MainCamera));
        EffectsEmitters::Setup(camera->GetComponent<Camera>());
    }

    static int CountPlaying(const Ref<Component>& emitter) {
        int count = 0;
        for (const Ref<Transform>& effect : emitter->GetTransform()->Children()) {
            count += effect->GetComponent<ParticleSystem>()->IsPlaying();
        }
        return count;
    }
    static std::string TakeSounds() {
        std::string sounds;
        for (const auto& record : AudioSystem::Current().Records()) sounds += record.sound + " ";
        AudioSystem::Current().ClearRecords();
        return sounds;
    }
};

}  // namespace

TEST_F(EffectsTest, TheQualityLimitsTheNumberOfEffects) {
    const auto impacts = CharacterImpactsEmitter::Instance();
    for (int i = 0; i < 5; i++) impacts->Emit({0, 0, 3}, Vector3::Forward, false);
    EXPECT_EQ(impacts->GetTransform()->ChildCount(), 2);
    EXPECT_EQ(CountPlaying(impacts), 2);
    Frame(60);
    EXPECT_EQ(CountPlaying(impacts), 0);

    VideoSettingsStore::Instance().SetEffectsQuality(QualityLevel::Disabled);
    Frame();
    impacts->Emit({0, 0, 3}, Vector3::Forward, false);
    EXPECT_EQ(impacts->GetTransform()->ChildCount(), 0);
}

TEST_F(EffectsTest, PlayersSeeAndHearTheirOwnShotWhereItGoesIn) {
    const auto impacts = SurfaceImpactsEmitter::Instance();
    SurfaceImpactsEmitter::SurfaceHits hits(3);
    for (Player::Hit::SurfaceHit& hit : hits) hit.Normal = Vector3::Forward;
    hits[0].Surface = SurfaceType::Wood;
    hits[2].Surface = SurfaceType::Glass;
    impacts->Emit(Inventory::WeaponId::M4, hits, Player::ViewMode::FPS);
    EXPECT_EQ(CountPlaying(impacts), 1);
    EXPECT_EQ(TakeSounds(), "Effects/BulletImpact ");
}

TEST_F(EffectsTest, OtherPlayersBulletsAreHeardWhenTheyPassCloseBy) {
    const auto traces = BulletTraceEmitter::Instance();
    traces->Emit({1, 0, -20}, {1, 0, 20}, BulletTraceType::Rifle, false, false);
    traces->Emit({3, 0, -20}, {3, 0, 20}, BulletTraceType::Rifle, true, false);
    EXPECT_EQ(TakeSounds(), "");
    traces->Emit({1, 0, -20}, {1, 0, 20}, BulletTraceType::Rifle, true, false);
    EXPECT_EQ(TakeSounds(), "Effects/Whiz ");
}

TEST_F(EffectsTest, NewBulletsUseIdleTracersFirst) {
    const auto traces = BulletTraceEmitter::Instance();
    const auto countFlying = [&] {
        return std::ranges::count_if(traces->GetTransform()->Children(), [](const Ref<Transform>& tracer) {
            return tracer->GetComponent<BulletTracer>()->IsFlying();
        });
    };
    const auto shoot = [&](float distance) {
        traces->Emit(Vector3::Zero, {0, 0, distance}, BulletTraceType::Rifle, false, false);
    };
    const int count = traces->GetTransform()->ChildCount();
    shoot(1000);
    for (int i = 1; i < count; i++) shoot(5);
    EXPECT_EQ(countFlying(), count);
    Frame(10);
    EXPECT_EQ(countFlying(), 1);
    shoot(1000);
    EXPECT_EQ(countFlying(), 2) << "the new bullet replaced one in flight";
    for (int i = 0; i < count; i++) shoot(1000);
    EXPECT_EQ(countFlying(), count);
}
