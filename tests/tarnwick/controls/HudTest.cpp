#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/physics/BoxCollider.h"
#include "engine/system/Device.h"
#include "tarnwick/controls/hud/AimView.h"
#include "tarnwick/controls/hud/HitIndicatorView.h"
#include "tarnwick/controls/hud/HitMarkerView.h"
#include "tarnwick/controls/hud/PlayerDebugView.h"
#include "tarnwick/player/PlayerFixture.h"
#include "tarnwick/player/PlayerInputSnapshot.h"
#include "tarnwick/player/PlayerPropertyKeys.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/hit/HitManager.h"
#include "tarnwick/player/hit/PlayerHitController.h"
#include "tarnwick/weapons/WeaponryController.h"

namespace Vornhelm::Tarnwick::Controls {
namespace {

class HudTest : public Player::PlayerTest {
  protected:
    template <class View>
    Ref<View> AddView(const std::string& path) {
        if (!canvas)
            canvas =
                SceneObject::Create("Canvas", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
        return Copy(Assets::Load<View>(path), canvas->GetTransform());
    }
    Ref<Canvas> canvas;
};

TEST_F(HudTest, HitMarksPointAtTheAttackerUntilTheyFade) {
    Spawn();
    const auto player = players->LocalPlayer();
    const auto view = AddView<HitIndicatorView>("UI/Hud/HitIndicator");
    view->SetPlayer(player);
    const auto marks = [&] {
        std::vector<float> angles;
        for (const auto& image : view->GetObject()->FindAllInDescendants<Image>()) {
            if (!image->IsEnabled()) continue;
            angles.push_back(DeltaAngle(0, image->GetTransform()->LocalEulerAngles().z));
        }
        return angles;
    };
    const auto hitFrom = [&](const Vector3& direction) {
        Player::Hit::HitData hit;
        hit.Direction = -direction;
        player->HitController()->HitReceived().Raise(hit);
    };

    // Up means ahead, and angles to the right are negative.
    const Ref<Transform> eyes = player->MainCameraHolder();
    eyes->SetRotation(Quaternion::Euler(0, 90, 0));
    hitFrom({0, 0.5f, -1});
    ASSERT_EQ(marks().size(), 1u);
    EXPECT_NEAR(marks()[0], -90, 0.1f);
    eyes->SetRotation(Quaternion::Euler(20, 180, 0));
    view->Refresh(player);
    EXPECT_NEAR(marks()[0], 0, 0.1f);

    hitFrom({0, 0, 1});  // the same attacker, now on the other side
    ASSERT_EQ(marks().size(), 1u);
    EXPECT_NEAR(std::abs(marks()[0]), 180, 0.1f);
    hitFrom({});  // without a direction
    EXPECT_EQ(marks().size(), 1u);

    Frame(70);
    view->Refresh(player);
    EXPECT_TRUE(marks().empty());
    view->SetPlayer(nullptr);
    hitFrom({0, 0, 1});
    EXPECT_TRUE(marks().empty());
}

TEST_F(HudTest, AShotAtAProtectedPlayerIsNotMarkedAsAHit) {
    Player::Hit::HitManager::Instance()->SetFriendlyFire(true);
    Spawn(100, 4);
    const auto player = players->LocalPlayer();
    const auto view = AddView<HitMarkerView>("UI/Hud/HitMarker");
    view->SetPlayer(player);
    const auto isMarked = [&] {
        return std::ranges::any_of(view->GetObject()->FindAllInDescendants<Image>(), &Image::IsEnabled);
    };
    player->HitController()->HitGiven().Raise(player);
    EXPECT_FALSE(isMarked());
    Player::PlayerPropertyKeys::SetUntouchable(player->RoomPlayer(), false);
    player->HitController()->HitGiven().Raise(player);
    EXPECT_TRUE(isMarked());
}

TEST_F(HudTest, TheScopeStaysRoundInHalfOfADesktopsScreen) {
    const Ref<Transform> scope = AddView<AimView>("UI/Hud/Aim")->GetTransform()->FindChild("Scope");
    scope->GetObject()->SetActive(true);
    for (const float width : {1920.f, 960.f}) {
        Device::Current().screen.SetResolution(int(width), 1080);
        Frame();
        const Rect mask = scope->FindChild("Mask")->AsRectangle()->ScreenRect();
        EXPECT_EQ(mask, Rect(width / 2 - 540, 0, 1080, 1080));
    }
}

TEST_F(HudTest, TheDebugViewShowsTheRecoilAndEachStep) {
    const auto floor = SceneObject::CreateWith<BoxCollider>("Floor");
    floor->SetSize({100, 2, 100});
    floor->GetTransform()->SetPosition({0, -1, 0});
    Spawn();
    const auto player = players->LocalPlayer();
    player->WeaponryController()->SetWeaponById(Inventory::WeaponId::M4,
                                                Inventory::WeaponSetMode::SetAndTake);
    const auto view = AddView<PlayerDebugView>("UI/Hud/PlayerDebug");
    std::map<std::string, float> highest;
    for (int i = 0; i < 240; i++) {
        player->ApplyInput({.MoveY = 1, .Fire = i > 200}, 1 / 60.f);
        Frame();
        view->Refresh(player);
        for (const char* const bar : {"Recoil", "Legs", "StepA", "StepB"}) {
            const auto fill = view->GetTransform()->FindChild(bar)->FindChild("Bar")->FindChild("Fill");
            highest[bar] = std::max(highest[bar], fill->GetComponent<Image>()->FillAmount());
        }
    }
    for (const auto& [bar, value] : highest) EXPECT_GT(value, 0.1f) << bar;
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Controls
