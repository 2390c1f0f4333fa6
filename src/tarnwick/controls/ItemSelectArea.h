#pragma once

#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// Selects an item by the direction in which the finger is dragged. Item 0 is the middle.
class ItemSelectArea : public InteractableZone {
    REFLECTED(ItemSelectArea, InteractableZone)

  public:
    /// Angles are clockwise from straight up, from -180 to 180. If `_toAngle` is less than `_fromAngle`, the
    /// sector includes straight down.
    struct Sector {
        RECORD(Sector)
        bool Contains(float angle) const;
        int _itemIndex = 0;
        int _fromAngle = 0, _toAngle = 0;
    };

    /// Called when a finger touches the area.
    void AddStartedHandler(Action<> handler) { _started.Add(std::move(handler)); }
    /// Called when the finger points at a different item than before.
    void AddSelectionChangedHandler(Action<int> handler) { _selectionChanged.Add(std::move(handler)); }
    /// Called when the touch ends while the finger points at an item.
    void AddSelectionConfirmedHandler(Action<int> handler) { _selectionConfirmed.Add(std::move(handler)); }

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchMove(const TouchInfo& touch) override;
    void OnTouchUp(const TouchInfo& touch) override;

  private:
    /// Returns nullopt if no sector is in that direction.
    std::optional<int> ItemAt(const TouchInfo& touch) const;

    float _selectThreshold = 0;  // canvas units; closer to the start than this is the middle
    std::vector<Sector> _sectors;

    Vector3 _startPosition;
    std::optional<int> _selectedIndex;
    Event<> _started;
    Event<int> _selectionChanged, _selectionConfirmed;
};

}  // namespace Vornhelm::Tarnwick::Controls
