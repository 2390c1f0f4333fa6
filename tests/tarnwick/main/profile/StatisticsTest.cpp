#include "engine/text/Localization.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/main/profile/PlayerGeneralStatsView.h"
#include "tarnwick/main/profile/WeaponsStatsView.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick {
namespace {

using Inventory::WeaponId;
using Main::Profile::PlayerGeneralStatsView;
using Main::Profile::WeaponsStatsView;
using Profile::ProfileStatistics;

class StatisticsTest : public GameTest {
  protected:
    void SetProfile(JsonMap entries) { skerrow->Profile().SetAll(std::move(entries)); }

    const Ref<Skerrow> skerrow = SceneObject::CreateWith<Skerrow>("Skerrow");
};

TEST_F(StatisticsTest, RatiosAreZeroWithoutADivisor) {
    struct {
        int part, whole;
        float percent, ratio;
    } cases[] = {{5, 0, 0, 0}, {50, 200, 25, 0.25f}, {150, 100, 100, 1.5f}, {30, 3, 100, 10}};
    for (const auto& [part, whole, percent, ratio] : cases) {
        SetProfile({{"hits", part}, {"shots", whole}, {"headshots", part}, {"kills", whole}});
        EXPECT_FLOAT_EQ(ProfileStatistics::GetAccuracy(nullptr), percent) << part;
        EXPECT_FLOAT_EQ(ProfileStatistics::GetHeadshotPercentage(nullptr), percent) << part;
        SetProfile({{"kills", part}, {"deaths", whole}});
        EXPECT_FLOAT_EQ(ProfileStatistics::GetKillDeathRatio(nullptr), ratio) << part;
    }
    EXPECT_THROW(ProfileStatistics::GetShots(nullptr), InvalidCastError);  // not in the profile
}

TEST_F(StatisticsTest, WeaponsWithTheMostKillsComeFirst) {
    SetProfile({{"weapons", JsonMap{{"46", JsonList{40, 10, 3, 1}},
                                    {"15", JsonList{5, 5, 3, 0}},
                                    {"62", JsonList{9, 4, 7, 0}},
                                    {"71", JsonList{9, 9, 99, 0}},  // a knife
                                    {"11", JsonList{1, 1}}}}});
    EXPECT_EQ(ProfileStatistics::GetWeaponShots(nullptr, WeaponId::M4), 40);
    EXPECT_FLOAT_EQ(ProfileStatistics::GetWeaponAccuracy(nullptr, WeaponId::M4), 25);
    EXPECT_EQ(ProfileStatistics::GetWeaponKills(nullptr, WeaponId::AWM), 0);
    EXPECT_THROW(ProfileStatistics::GetWeaponKills(nullptr, WeaponId::G22), IndexOutOfRangeError);

    skerrow->Profile().Data().At("weapons").AsMap().Remove("11");
    std::string order;
    for (const auto& entry : WeaponsStatsView::BuildEntries(nullptr)) {
        order += entry.Parameters()->DisplayName() + " ";
        EXPECT_TRUE(entry.Parameters()->Sprites().Icon() && entry.Parameters()->Sprites().Glow());
    }
    EXPECT_EQ(order.find("SM1014 Deagle M4 G22 P350 UMP45 "), 0u) << order;
}

TEST_F(StatisticsTest, ShowsADecimalBelowAHundredHours) {
    EXPECT_EQ(PlayerGeneralStatsView::FormatPlayTime(5400), "1.5");
    Engine::Localization::SetLanguage("Spanish");
    EXPECT_EQ(PlayerGeneralStatsView::FormatPlayTime(5400), "1,5");
    Engine::Localization::SetLanguage("English");
    EXPECT_EQ(PlayerGeneralStatsView::FormatPlayTime(359'999), "100.0");
    EXPECT_EQ(PlayerGeneralStatsView::FormatPlayTime(360'000), "100");
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
