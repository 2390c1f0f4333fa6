#include "tarnwick/game/ui/KillLogView.h"

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Game {

namespace {

constexpr int LineCount = 3;
constexpr float Lifetime = 3;

}  // namespace

FIELDS(KillLogView, _logItemViewPrefab, _space)

void KillLogView::WhenCreated() {
    _firstLinePosition = RectangleOf(*_logItemViewPrefab).AnchoredPosition();
    for (int i = 0; i < LineCount; i++) {
        _lines.push_back(Copy(_logItemViewPrefab, _logItemViewPrefab->GetTransform()->Parent()));
        _lines.back()->Hide();
    }
    PlaceLines();
    Destroy(_logItemViewPrefab->GetObject());
}

void KillLogView::PlaceLines() {
    Vector2 place = _firstLinePosition;
    for (const Ref<KillLogItemView>& line : _lines) {
        RectTransform& rectangle = RectangleOf(*line);
        rectangle.SetAnchoredPosition(place);
        place.y -= rectangle.Height() + _space;
    }
}

void KillLogView::AddKill(const RoomPlayer& killer, const RoomPlayer& assistant, const RoomPlayer& victim,
                          const Inventory::WeaponParameters& weapon, bool headshot, bool penetrated) {
    const Ref<KillLogItemView> line = TakeLine();
    line->Show();
    line->Fill(killer, assistant, victim, weapon, headshot, penetrated);
    if (IsShown()) return;
    Show();
    StartRoutine(HideRoutine());
}

Ref<KillLogItemView> KillLogView::TakeLine() {
    const auto hidden = std::ranges::find_if(_lines, [](const auto& line) { return !line->IsShown(); });
    if (hidden != _lines.end()) return *hidden;
    RecycleOldest();
    return _lines.back();
}

void KillLogView::RecycleOldest() {
    std::ranges::rotate(_lines, _lines.begin() + 1);
    _lines.back()->Hide();
    _lines.back()->GetTransform()->SetAsLastSibling();
    PlaceLines();
}

Routine KillLogView::HideRoutine() {
    while (true) {
        const auto age = [this] { return Clock::Time() - _lines.front()->FilledAt(); };
        while (_lines.front()->IsShown() && age() > Lifetime) RecycleOldest();
        if (!_lines.front()->IsShown()) break;
        co_yield Wait::Seconds(Lifetime - age());
    }
    Hide();
}

}  // namespace Vornhelm::Tarnwick::Game
