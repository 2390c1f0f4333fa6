#include "tarnwick/player/PlayerDebugTool.h"
#include "tarnwick/player/camera/PlayerFollowCamera.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Player {
namespace {

using PlayerDebugTest = UiTest;

TEST_F(PlayerDebugTest, ThePanelShowsTheGivenValues) {
    const auto panel = AddTemplate<UI_PlayerDebug>("UI/PlayerDebug");
    ASSERT_EQ(PlayerDebugTool::Instance()->Panel(), panel);
    panel->ShowMovementState(Movement::MovementStateId::Walk);
    const auto colorOf = [&](const char* lamp) {
        return FindDescendant(*panel, lamp)->GetComponent<Image>()->GetColor();
    };
    EXPECT_NE(colorOf("Lamps/Walk"), colorOf("Lamps/Jump"));
    EXPECT_EQ(colorOf("Lamps/Idle"), colorOf("Lamps/Jump"));
    panel->SetSliderValue(0.25f);
    panel->SetTickerText(42);
    const auto first = panel->FirstFlaggedLog();
    first->Show("Speed", 0.5f, UI_LogData::Type::Slider);
    EXPECT_NE(panel->FirstFlaggedLog(), first);
    panel->FirstFlaggedLog()->Show("Recoil", 1.5f, UI_LogData::Type::Text);
    panel->FirstFlaggedLog()->Show("Shots", 3, UI_LogData::Type::Text);
    EXPECT_EQ(panel->FirstFlaggedLog(), first) << "the first line is not reused when none is free";
    TakePicture("debug");
}

TEST_F(PlayerDebugTest, TheCameraStaysNearItsTarget) {
    const auto target = SceneObject::Create("Target")->GetTransform();
    const auto camera = SceneObject::CreateWith<PlayerFollowCamera>("Camera");
    camera->SetTarget(target);
    target->SetPosition({10, 0, 5});
    Frame();
    EXPECT_EQ(camera->GetTransform()->Position(), Vector3(10, 2, 5));
    SetField(camera, "_distance", 3.0f);
    SetField(camera, "_maximumDistance", 1.0f);
    target->SetPosition({20, 0, 5});
    Frame();
    EXPECT_EQ(camera->GetTransform()->Position(), Vector3(19, 2, 2))
        << "the camera is not 3 m behind a point that lags by a metre";
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Player
