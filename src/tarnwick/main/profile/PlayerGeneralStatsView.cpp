#include "tarnwick/main/profile/PlayerGeneralStatsView.h"

#include "tarnwick/main/profile/StatisticsText.h"

namespace Vornhelm::Tarnwick::Main::Profile {

using Statistics = Tarnwick::Profile::ProfileStatistics;

FIELDS(PlayerGeneralStatsView, _overallPlayTime, _matchesPlayed, _accuracy, _headshotsPercentage,
       _deathsDiagram, _killsDiagram, _kdr, _kills, _deaths, _assists, _shots, _hits, _headshots)

void PlayerGeneralStatsView::Show(const PlayerRef& player, const Store& store) {
    _overallPlayTime->SetText(FormatPlayTime(player->PlayTime()));
    _matchesPlayed->SetText(std::to_string(Statistics::GetMatchesPlayed(store)));
    _accuracy->SetText(StatisticsText::OneDecimal(Statistics::GetAccuracy(store)));
    _headshotsPercentage->SetText(StatisticsText::OneDecimal(Statistics::GetHeadshotPercentage(store)));
    _kdr->SetText(StatisticsText::TwoDecimals(Statistics::GetKillDeathRatio(store)));

    const int kills = Statistics::GetKills(store), deaths = Statistics::GetDeaths(store);
    const int total = kills + deaths;
    _killsDiagram->SetFillAmount(total < 1 ? 0 : float(kills) / float(total));
    _deathsDiagram->SetFillAmount(total < 1 ? 0 : float(deaths) / float(total));

    _kills->SetText(std::to_string(kills));
    _deaths->SetText(std::to_string(deaths));
    _assists->SetText(std::to_string(Statistics::GetAssists(store)));
    _shots->SetText(std::to_string(Statistics::GetShots(store)));
    _hits->SetText(std::to_string(Statistics::GetHits(store)));
    _headshots->SetText(std::to_string(Statistics::GetHeadshots(store)));
}

std::string PlayerGeneralStatsView::FormatPlayTime(int seconds) {
    const double hours = seconds / 3600.0;
    return hours >= 100 ? StatisticsText::WholeNumber(hours) : StatisticsText::OneDecimal(hours);
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
