#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/profile/ProfileStatistics.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// A player's statistics over all matches.
class PlayerGeneralStatsView : public View {
    REFLECTED(PlayerGeneralStatsView, View)

  public:
    using PlayerRef = std::shared_ptr<Brannic::BackendPlayer>;
    using Store = Tarnwick::Profile::ProfileStatistics::Store;

    using View::Show;
    void Show(const PlayerRef& player, const Store& store);

    /// Returns the time in hours.
    static std::string FormatPlayTime(int seconds);

  private:
    Ref<Label> _overallPlayTime, _matchesPlayed, _accuracy, _headshotsPercentage;
    /// Each is filled by its share of all kills and deaths.
    Ref<Image> _deathsDiagram, _killsDiagram;
    Ref<Label> _kdr, _kills, _deaths, _assists, _shots, _hits, _headshots;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
