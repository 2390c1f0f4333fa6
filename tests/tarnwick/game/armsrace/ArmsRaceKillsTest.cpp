#include <gtest/gtest.h>

#include "tarnwick/game/armsrace/ArmsRaceController.h"
#include "tarnwick/game/armsrace/ArmsRaceProps.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {
namespace {

using Inventory::WeaponId;

TEST(ArmsRaceKills, RaiseTheLevelOnceThereAreEnough) {
    ArmsRaceWeapon rung;
    rung._id = WeaponId::M4;
    rung._score = 2;
    const struct {
        const char* what;
        std::vector<WeaponId> kills;
        bool areLeadersKilled, bringLevel;
    } cases[] = {{"none", {}, false, false},
                 {"one of two", {WeaponId::M4}, false, false},
                 {"both", {WeaponId::M4, WeaponId::M4}, false, true},
                 {"one with the right gun", {WeaponId::M4, WeaponId::AWM, WeaponId::AWM}, false, false},
                 {"the knife that everybody has", {WeaponId::Knife}, false, true},
                 {"a different knife", {WeaponId::KnifeKarambit}, false, false},
                 {"the leader", {WeaponId::M4}, true, true},
                 {"the leader, but with a different gun", {WeaponId::AWM}, true, false}};
    for (const auto& one : cases) {
        SCOPED_TRACE(one.what);
        const auto player = std::make_shared<Realtime::Player>(2, false);
        bool hasLevel = false;
        for (const WeaponId weapon : one.kills) {
            const auto kill = ArmsRaceController::CountKill(player, rung, weapon, one.areLeadersKilled);
            hasLevel = hasLevel || kill == ArmsRaceController::KillValue::BringsLevel;
        }
        EXPECT_EQ(hasLevel, one.bringLevel);
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
