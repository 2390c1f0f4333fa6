#include "engine/animation/Animator.h"
#include "engine/audio/AudioSystem.h"
#include "engine/canvas/Canvas.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"
#include "tarnwick/effects/camera/BombExplosionEffect.h"
#include "tarnwick/effects/camera/HighlightEffect.h"
#include "tarnwick/effects/camera/KillCamera.h"
#include "tarnwick/effects/camera/PlayerSpawnEffect.h"
#include "tarnwick/player/BipedMap.h"
#include "tarnwick/player/PlayerFixture.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Effects;

namespace {

class CameraEffects : public GameTest {
  protected:
    CameraEffects() {
        killCamera = camera->AddComponent<KillCamera>();
        hip = SceneObject::Create("Hip", SceneObject::CreateWith<Player::BipedMap>("Body")->GetTransform())
                  ->GetTransform();
        body = hip->Parent()->GetComponent<Player::BipedMap>();
        body->FindBones();
        hip->SetPosition({0, 0.2f, 0});
        killer->SetPosition({0, 0, 10});
    }

    RoutineHandle Start(Routine routine) { return killCamera->StartRoutine(std::move(routine)); }
    /// Lets time pass in physics steps.
    void Pass(float seconds) { Frame(int(std::lround(seconds * 50)), 0.02f); }
    std::string Look() const {
        const auto& look = grading->LookUpTexture();
        return look ? look->Name() : "";
    }

    const Ref<SceneObject> camera = Copy(Assets::Load<SceneObject>(Player::PlayerPaths::MainCamera));
    const Ref<ColorGrading> grading = camera->GetComponent<ColorGrading>();
    Ref<KillCamera> killCamera;
    Ref<Transform> hip, killer = SceneObject::Create("Killer")->GetTransform();
    Ref<Player::BipedMap> body;
};

}  // namespace

TEST_F(CameraEffects, PlayersSpawnInSpecialColours) {
    camera->GetComponent<Animator>()->SetEnabled(true);
    camera->AddComponent<PlayerSpawnEffect>()->Play();
    EXPECT_TRUE(Look().ends_with("LookSpawn")) << Look();
    Pass(0.1f);
    EXPECT_GT(Quaternion::Angle(camera->GetTransform()->LocalRotation(), {}), 0.5f)
        << "the camera does not turn";
    Pass(0.2f);
    EXPECT_EQ(grading->BlendAmount(), 0);
    Pass(1);
    EXPECT_GT(grading->BlendAmount(), 0.3f);
    EXPECT_LT(grading->BlendAmount(), 0.9f);
    Pass(1.5f);
    EXPECT_EQ(Look(), "");
}

TEST_F(CameraEffects, TheSpawnColoursFadeAsFastOnASlowDevice) {
    camera->AddComponent<PlayerSpawnEffect>()->Play();
    Frame(int(2.3f * 20), 1 / 20.f);
    EXPECT_EQ(Look(), "");
}

TEST_F(CameraEffects, TheExplosionKeepsItsColoursWhenItIsStopped) {
    const auto explosion = camera->AddComponent<BombExplosionEffect>();
    explosion->Stop();
    explosion->Play();
    Pass(2);
    const float amount = grading->BlendAmount();
    EXPECT_GT(amount, 0);
    explosion->Stop();
    Pass(1);
    EXPECT_EQ(grading->BlendAmount(), amount);
    EXPECT_TRUE(Look().ends_with("LookExplosion")) << Look();

    explosion->Play();
    Pass(5);
    EXPECT_EQ(Look(), "");
}

TEST_F(CameraEffects, DeadPlayersSeeTheirKiller) {
    Start(killCamera->DieEffect()->Play(body, killer));
    EXPECT_TRUE(Look().ends_with("LookDeath")) << Look();
    Pass(0.5f);
    const Ref<Transform> eye = camera->GetTransform();
    EXPECT_NEAR(eye->Position().x, 0, 0.01f);
    EXPECT_LT(eye->Position().z, -1) << "the camera is not behind the body";
    EXPECT_GT(eye->Position().y, 0.9f);
    EXPECT_GT(eye->Forward().z, 0.9f) << "the camera does not look towards the killer";
    hip->SetPosition({2, 0.2f, 0});  // the body is still rolling
    Pass(0.5f);
    EXPECT_NEAR(eye->Position().x, 2, 0.1f);
    Pass(1);
    EXPECT_EQ(Look(), "");

    const RoutineHandle death = Start(killCamera->DieEffect()->Play(body, killer));
    Pass(0.2f);
    death.Stop();
    killCamera->DieEffect()->Stop();
    EXPECT_EQ(Look(), "") << "the new life has the colours of the death";

    for (const bool hasBody : {true, false}) {
        const Routine routine =
            killCamera->DieEffect()->Play(hasBody ? body : nullptr, hasBody ? nullptr : killer);
        EXPECT_THROW(routine.Step(), ArgumentNullError);
    }
}

TEST_F(CameraEffects, TheDeathCameraStaysOutOfWallsAndBodies) {
    const auto wall = SceneObject::CreateWith<BoxCollider>("Wall");
    wall->SetSize({10, 10, 2});
    for (const float space : {1.0f, 0.25f}) {  // metres between the body and the wall behind it
        wall->GetTransform()->SetPosition({0, 0, -1 - space});
        const RoutineHandle death = Start(killCamera->DieEffect()->Play(body, killer));
        for (int i = 0; i < 15; i++) {
            Pass(0.1f);
            const Vector3 eye = camera->GetTransform()->Position();
            EXPECT_GT(eye.z, 0.05f - space) << "the camera is in the wall";
            EXPECT_GT(Vector3::Distance(eye, hip->Position()), 0.7f) << "the camera is in the body";
        }
        death.Stop();
    }
}

TEST_F(CameraEffects, TheKillerIsNotShownThroughAWall) {
    const auto canvas = SceneObject::Create("Canvas", nullptr, RectTransform::StaticType());
    canvas->AddComponent<Canvas>();
    const auto image = SceneObject::CreateWith<RawImage>("Still", canvas->GetTransform());
    const auto wall = SceneObject::CreateWith<BoxCollider>("Wall");
    wall->SetSize({10, 10, 2});
    wall->GetTransform()->SetPosition({0, 0, 8});  // its face is a metre in front of the killer
    camera->GetTransform()->SetPosition({0, 2, -20});
    Start(killCamera->FocusEffect()->Play(killer, image));
    Frame(5, 0.3f);  // a slow phone
    const Ref<Transform> eye = camera->GetTransform();
    const Vector3 toKiller = Vector3(0, 1.2f, 10) - eye->Position();
    EXPECT_GT(eye->Position().z, 9);
    EXPECT_NEAR(toKiller.Length(), 2, 0.1f);
    EXPECT_LT(Vector3::Angle(eye->Forward(), toKiller), 1) << "the killer is not in the picture";
}

TEST_F(CameraEffects, TheCameraFliesToTheKillerAndShowsAStill) {
    const auto canvas = SceneObject::Create("Canvas", nullptr, RectTransform::StaticType());
    canvas->AddComponent<Canvas>();
    const auto image = SceneObject::CreateWith<RawImage>("Still", canvas->GetTransform());
    image->GetObject()->SetActive(false);
    camera->GetTransform()->SetPosition({0, 2, -20});
    AudioSystem::Current().ClearRecords();
    const RoutineHandle flight = Start(killCamera->FocusEffect()->Play(killer, image));
    Pass(0.4f);
    killer->GetObject()->SetActive(false);  // the killer has died, and the object waits elsewhere
    killer->SetPosition({0, -1000, 0});
    Pass(0.6f);
    EXPECT_FALSE(flight);
    const Ref<Transform> eye = camera->GetTransform();
    EXPECT_NEAR(Vector3::Distance(eye->Position(), {0, 1.2f, 10}), 2, 1.5f);
    EXPECT_GT(eye->Forward().z, 0.99f);
    EXPECT_TRUE(image->IsEnabled());
    EXPECT_TRUE(image->GetTexture());
    ASSERT_EQ(AudioSystem::Current().Records().size(), 1u);
    EXPECT_EQ(AudioSystem::Current().Records()[0].sound, "Effects/Focus");

    for (const bool hasCharacter : {true, false}) {
        const Routine routine =
            killCamera->FocusEffect()->Play(hasCharacter ? killer : nullptr, hasCharacter ? nullptr : image);
        EXPECT_THROW(routine.Step(), ArgumentNullError);
    }
}

TEST_F(CameraEffects, TheCameraDrawsToTheScreenAgainAfterTheStill) {
    GraphicsDevice device(64, 64);
    const auto canvas = SceneObject::Create("Canvas", nullptr, RectTransform::StaticType());
    canvas->AddComponent<Canvas>();
    const auto image = SceneObject::CreateWith<RawImage>("Still", canvas->GetTransform());
    image->GetObject()->SetActive(false);
    const Ref<Camera> eye = camera->GetComponent<Camera>();
    for (const bool beginsNewLife : {false, true}) {
        const RoutineHandle flight = Start(killCamera->FocusEffect()->Play(killer, image));
        for (int i = 0; i < 100 && !image->GetObject()->IsActive(); i++) Frame();
        EXPECT_TRUE(eye->Target());
        if (beginsNewLife) {
            flight.Stop();
        } else {
            Frame();
        }
        EXPECT_FALSE(eye->Target()) << "the camera still does not draw to the screen";
        image->GetObject()->SetActive(false);
    }
}

using Highlight = Player::PlayerTest;

TEST_F(Highlight, OnlyVisibleCharactersAreHighlighted) {
    Spawn();
    const Ref<Player::PlayerController>& player = players->LocalPlayer();
    player->SwitchToTpsView();
    const Ref<Camera> camera = Camera::Main();
    const auto highlight = camera->GetObject()->AddComponent<HighlightEffect>();
    const auto outlined = [&] {
        Frame();
        return camera->Commands()[0]->Commands().size();
    };
    EXPECT_EQ(outlined(), 0u);
    highlight->SetTarget(player);
    EXPECT_EQ(outlined(), 1u);
    player->CharacterLodGroup()->SetVisible(false);
    EXPECT_EQ(outlined(), 0u);
    player->CharacterLodGroup()->SetVisible(true);
    EXPECT_EQ(outlined(), 1u);
    highlight->SetTarget(nullptr);
    EXPECT_EQ(outlined(), 0u);
}
