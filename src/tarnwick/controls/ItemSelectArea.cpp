#include "tarnwick/controls/ItemSelectArea.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(ItemSelectArea, _selectThreshold, _sectors)
FIELDS(ItemSelectArea::Sector, _itemIndex, _fromAngle, _toAngle)

bool ItemSelectArea::Sector::Contains(float angle) const {
    const bool isBehindStart = angle >= float(_fromAngle), isBeforeEnd = angle <= float(_toAngle);
    return _toAngle < _fromAngle ? isBehindStart || isBeforeEnd : isBehindStart && isBeforeEnd;
}

std::optional<int> ItemSelectArea::ItemAt(const TouchInfo& touch) const {
    const Vector3 offset = touch.LocalPosition() - _startPosition;
    if (offset.Length() <= _selectThreshold) return 0;
    const float angle = std::atan2(offset.x, offset.y) * RadiansToDegrees;
    const auto found =
        std::ranges::find_if(_sectors, [&](const Sector& sector) { return sector.Contains(angle); });
    return found == _sectors.end() ? std::nullopt : std::optional(found->_itemIndex);
}

void ItemSelectArea::OnTouchDown(const TouchInfo& touch) {
    _startPosition = touch.LocalPosition();
    _selectedIndex = std::nullopt;
    _started.Raise();
}

void ItemSelectArea::OnTouchMove(const TouchInfo& touch) {
    const std::optional<int> item = ItemAt(touch);
    if (!item || item == _selectedIndex) return;
    _selectedIndex = item;
    _selectionChanged.Raise(*item);
}

void ItemSelectArea::OnTouchUp(const TouchInfo& touch) {
    if (const std::optional<int> item = ItemAt(touch)) _selectionConfirmed.Raise(*item);
}

}  // namespace Vornhelm::Tarnwick::Controls
