#include "tarnwick/player/PlayerNames.h"

#include "engine/animation/AnimatorController.h"
#include "engine/scene/Assets.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/inventory/WeaponId.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using Inventory::WeaponId;

namespace {

class PlayerNames : public GameTest {
  protected:
    const AssetRef<AnimatorController> animator = Assets::Load<AnimatorController>("Player/Character");

    bool HasState(const char* form, WeaponId weapon) const {
        const auto& states = animator->Layers().at(AnimatorStates::WeaponLayer).stateByHash;
        return states.contains(AnimatorHash(form + EnumName(weapon)));
    }
};

}  // namespace

/// Animators ignore unknown names, so a wrong one causes no error.
TEST_F(PlayerNames, ParametersExistInTheAnimator) {
    using Kind = AnimatorController::ParameterKind;
    using Names = AnimatorParameters;
    const std::pair<Kind, std::vector<const char*>> kinds[] = {
        {Kind::Float,
         {Names::MoveX, Names::MoveY, Names::MoveSpeed, Names::Air, Names::Stance, Names::MoveExtra,
          Names::CrouchWeight, Names::TurnAngle, Names::View, Names::StepCycle, Names::Recoil}},
        {Kind::Int, {Names::ActionIndex, Names::HitVariant}},
        {Kind::Bool, {Names::CrouchIdle, Names::Aiming}},
        {Kind::Trigger,
         {Names::Turn, Names::Action, Names::Shot, Names::Reload, Names::InsertRound, Names::FinishReload,
          Names::KnifeAction, Names::StartAiming, Names::CancelAiming, Names::PlantBomb}}};
    for (const auto& [kind, names] : kinds) {
        for (const char* name : names) {
            const int index = animator->FindParameter(AnimatorHash(name));
            ASSERT_GE(index, 0) << name;
            EXPECT_EQ(animator->Parameters()[size_t(index)]._kind, kind) << name;
        }
    }
}

TEST_F(PlayerNames, StatesExistForEverythingThatPlayersCanHold) {
    using States = AnimatorStates;
    for (const WeaponId weapon : EnumValues<WeaponId>()) {
        if (weapon == WeaponId::DefuseKit) continue;
        const bool isKnife = weapon == WeaponId::Knife || weapon == WeaponId::KnifeKarambit;
        const bool isGun = !isKnife && weapon != WeaponId::Bomb;
        std::vector<const char*> forms{States::Idle, States::Take};
        if (isGun) forms.insert(forms.end(), {States::Reload, States::AimIn, States::AimOut});
        if (isGun || isKnife) forms.insert(forms.end(), {States::Fire, States::Aim});
        if (!isGun || weapon == WeaponId::SM1014) forms.push_back(States::Alt);
        for (const char* form : forms) EXPECT_TRUE(HasState(form, weapon)) << form << EnumName(weapon);
    }
}
