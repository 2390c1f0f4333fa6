#pragma once

#include "tarnwick/game/search/RoomClient.h"
#include "tarnwick/game/search/SearchGameView.h"
#include "tarnwick/settings/region/RegionSelectDialog.h"

namespace Vornhelm::Tarnwick {

/// Brings the player from the menu into a room: determines the region, shows the search's progress, and lets
/// the player cancel. After a success, the search view stays for whatever comes next.
class MatchmakingHelper : public Component {
    REFLECTED(MatchmakingHelper, Component)

  public:
    /// The search view's button cancels, and so does the caller's cancellation source, if there is one.
    Task<RoomResult> Search(std::shared_ptr<RoomSearchFilter> filter,
                            std::optional<CancellationSource> cancellationTokenSource = std::nullopt);
    Task<RoomResult> Create(std::shared_ptr<CreateRoomOptions> options,
                            std::optional<CancellationSource> cancellationTokenSource = std::nullopt);

    /// Lets the player wait in the room that was found. The search view stays, shows the number of players in
    /// the room, and its button now leaves the room.
    void StayInRoom();
    /// Call this if no match follows: leaves the room that was found, and hides the search view.
    Task<> LeaveRoom();

  protected:
    void WhenCreated() override { _regionSelectDialog->SetSaveSelection(true); }
    /// Cancels the search, and leaves the room that it has found, unless the match starts there.
    void WhenDestroyed() override;

  private:
    /// Returns the stored region, or the one that the player chooses now. Throws OperationCancelledError if
    /// the player chooses none.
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
