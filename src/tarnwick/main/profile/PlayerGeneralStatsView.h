#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/backend/client/models/BackendPlayer.h"
#include "tarnwick/profile/ProfileStatistics.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// What a player has done in all of his matches.
class PlayerGeneralStatsView : public View {
    REFLECTED(PlayerGeneralStatsView, View)

  public:
    using PlayerRef = std::shared_ptr<Brannic::BackendPlayer>;
    using Store = Tarnwick::Profile::ProfileStatistics::Store;

    using View::Show;
    void Show(const PlayerRef& player, const Store& store);

    /// In hours.
    static std::string FormatPlayTime(int seconds);

  private:
    Ref<Label> _overallPlayTime, _matchesPlayed, _accuracy, _headshotsPercentage;
    /// Filled by their parts of both together.
    Ref<Image> _deathsDiagram, _killsDiagram;
    Ref<Label> _kdr, _kills, _deaths, _assists, _shots, _hits, _headshots;
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
