#pragma once

#include "tarnwick/game/ui/KillLogItemView.h"

namespace Vornhelm::Tarnwick::Game {

/// Who killed whom in the last seconds: three lines, the newest below.
class KillLogView : public View {
    REFLECTED(KillLogView, View)

  public:
    /// The assistant may be none. Penetrated: the shot came through a wall.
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

    std::vector<Ref<KillLogItemView>> _lines;  // as they stand, from above; the shown ones first
    Vector2 _firstPlace;
};

}  // namespace Vornhelm::Tarnwick::Game
