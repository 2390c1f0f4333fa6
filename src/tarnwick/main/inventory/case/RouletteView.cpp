#include "tarnwick/main/inventory/case/RouletteView.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Random.h"
#include "engine/scene/Clock.h"
#include "tarnwick/ui/AudioManager.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(RouletteView, _layoutTransform, _itemTemplate, _speedCurve, _startX, _endX, _borderEndX, _cycleMinTime,
       _cycleMaxTime, _cheekClip)

void RouletteView::WhenCreated() {
    _defaultPanelColor = _itemTemplate->Color();
    _cells[0] = _itemTemplate;
    for (int i = 1; i < CellCount; i++) {
        _cells[std::size_t(i)] = Copy(_itemTemplate, Ref<Transform>(_layoutTransform));
    }
    Clear();
}

void RouletteView::Clear() {
    for (const auto& cell : _cells) {
        cell->Image()->SetEnabled(false);
        cell->SetColor(_defaultPanelColor);
        cell->SetName("");
    }
    SetX(0);
    _isSpinning = false;
}

void RouletteView::RefreshCells() {
    for (int i = 0; i < CellCount; i++) {
        const int index = _firstIndex + i;
        if (index < 0) continue;
        const Ref<InventoryItemView>& cell = _cells[std::size_t(i)];
        cell->SetDefinition(*_strip[std::size_t(index % Length())]);
        cell->Image()->SetEnabled(true);
    }
}

void RouletteView::Spin(Strip strip) {
    if (int(strip.size()) < CellCount) throw ArgumentError("the strip is too short to spin");
    _strip = std::move(strip);
    _duration = Random::Shared().Float(_cycleMinTime, _cycleMaxTime);
    _distance = (std::abs(_startX) + std::abs(_endX)) * float(Length() - 1);
    _firstIndex = 1 - CellCount;
    _isWaiting = _isSpinning = true;
    RefreshCells();
}

Routine RouletteView::StopAt(Strip strip, DefinitionRef won) {
    if (!won || strip.size() != _strip.size()) throw ArgumentError("the won item or new strip is invalid");
    Strip seen;
    for (int i = std::max(0, -_firstIndex); i < CellCount; i++) {
        seen.push_back(_strip[std::size_t((_firstIndex + i) % Length())]);
    }
    strip.insert(strip.begin(), seen.begin(), seen.end());
    strip.resize(_strip.size());
    _strip = std::move(strip);
    _strip[_strip.size() - 1 - CellCount / 2] = std::move(won);

    _firstIndex = 1 - CellCount;
    if (X() <= _borderEndX) SetX(_borderEndX);
    _elapsed = _travelled = 0;
    _isWaiting = false;
    RefreshCells();
    while (_isSpinning) co_yield Wait::Frame();
}

void RouletteView::EachFrame() {
    if (!_isSpinning) return;
    if (!_isWaiting && _elapsed > _duration) {
        _isSpinning = false;
        return;
    }
    SetX(X() - NextStep());
    while (X() < _endX) {
        AudioManager::Instance()->Play(_cheekClip);
        _firstIndex = _firstIndex + 1 < Length() ? _firstIndex + 1 : 0;
        SetX(_startX + X() - _endX);
        RefreshCells();
    }
}

float RouletteView::NextStep() {
    // While waiting for the service, the strip keeps the speed at which it will begin to slow down.
    if (_isWaiting) return _distance * (1 - _speedCurve.Evaluate(Clock::FrameTime() / _duration));
    _elapsed += Clock::FrameTime();
    const float part = std::min(_elapsed / _duration, 1.0f);
    const float travelled = std::min(_distance * (1 - _speedCurve.Evaluate(part)), _distance);
    return travelled - std::exchange(_travelled, travelled);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
