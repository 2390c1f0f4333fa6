#pragma once

#include "tarnwick/controls/InteractableZone.h"

namespace Vornhelm::Tarnwick::Controls {

/// Chooses an item by the direction in which the finger is drawn. Item 0 is the middle.
class ItemSelectArea : public InteractableZone {
    REFLECTED(ItemSelectArea, InteractableZone)

  public:
    /// Clockwise, from straight up: -180 to 180. One that ends before it begins goes through straight down.
    struct Sector {
        RECORD(Sector)
        bool Contains(float angle) const;
        int _itemIndex = 0;
        int _fromAngle = 0, _toAngle = 0;
    };

    /// A finger has gone down.
    void AddStartedHandler(Action<> handler) { _started.Add(std::move(handler)); }
    /// It points at another item than before.
    void AddSelectionChangedHandler(Action<int> handler) { _selectionChanged.Add(std::move(handler)); }
    /// It was lifted over that item.
    void AddSelectionConfirmedHandler(Action<int> handler) { _selectionConfirmed.Add(std::move(handler)); }

  protected:
    void OnTouchDown(const TouchInfo& touch) override;
    void OnTouchMove(const TouchInfo& touch) override;
    void OnTouchUp(const TouchInfo& touch) override;

  private:
    /// None where no sector is.
    std::optional<int> ItemAt(const TouchInfo& touch) const;

    float _selectThreshold = 0;  // canvas units: nearer to where it went down is the middle
    std::vector<Sector> _sectors;

    Vector3 _startPosition;
    std::optional<int> _selectedIndex;
    Event<> _started;
    Event<int> _selectionChanged, _selectionConfirmed;
};

}  // namespace Vornhelm::Tarnwick::Controls
