#pragma once

#include "tarnwick/game/ui/KillLogItemView.h"

namespace Vornhelm::Tarnwick::Game {

/// The kills of the last seconds: three lines, the newest at the bottom.
class KillLogView : public View {
    REFLECTED(KillLogView, View)

  public:
    /// The killer is null for the bomb, and the assistant may be null. `penetrated` means that the shot came
    /// through a wall or a body.
    void AddKill(const RoomPlayer& killer, const RoomPlayer& assistant, const RoomPlayer& victim,
                 const Inventory::WeaponParameters& weapon, bool headshot, bool penetrated);

  protected:
    void WhenCreated() override;

  private:
    Ref<KillLogItemView> TakeLine();
    void RecycleOldest();
    void PlaceLines();
    Routine HideRoutine();

    Ref<KillLogItemView> _logItemViewPrefab;
    float _space = 5;

    std::vector<Ref<KillLogItemView>> _lines;  // from the top, as on the screen; the visible ones first
    Vector2 _firstLinePosition;
};

}  // namespace Vornhelm::Tarnwick::Game
