#pragma once

#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/search/SearchGameView.h"
#include "tarnwick/settings/region/RegionSelectDialog.h"

namespace Vornhelm::Tarnwick {

/// The menu's way into a room: settles the region, shows how the search goes, and lets the player cancel it.
/// After a success the search view stays: what comes next takes over.
class MatchmakingHelper : public Component {
    REFLECTED(MatchmakingHelper, Component)

  public:
    /// Without a source of the caller's, only the view's button cancels.
    Task<RoomResult> Search(std::shared_ptr<RoomSearchFilter> filter,
                            std::optional<CancellationSource> cancellationTokenSource = std::nullopt);
    Task<RoomResult> Create(std::shared_ptr<CreateRoomOptions> options,
                            std::optional<CancellationSource> cancellationTokenSource = std::nullopt);

    /// Lets the player wait in the room that was found, with the search view before him: it counts who is
    /// there, and its button now leaves the room.
    void StayInRoom();
    /// No match follows: leaves the room that was found, and hides the search view.
    Task<> LeaveRoom();

  protected:
    void WhenCreated() override { _regionSelectDialog->SetSaveSelection(true); }
    /// Ends the search, and leaves the room that it has found, unless the match begins there.
    void WhenDestroyed() override;

  private:
    /// The stored region, or the one that the player picks now; OperationCancelledError when he picks none.
    Task<RegionRef> ResolveRegion();
    using Start =
        std::function<Task<RoomResult>(std::string region, RoomClient::StatusHandler, CancellationToken)>;
    Task<RoomResult> Run(std::optional<CancellationSource> source, Start start);

    Routine CountPlayersRoutine();

    Ref<RegionSelectDialog> _regionSelectDialog;
    Ref<SearchGameView> _searchGameView;
    CancellationSource _search;  // the latest
    bool _hasFoundRoom = false;
};

}  // namespace Vornhelm::Tarnwick
