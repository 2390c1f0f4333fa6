#include "tarnwick/settings/region/RegionSelectDialog.h"

#include "engine/canvas/Button.h"
#include "realtime/Limits.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick {

FIELDS(RegionSelectRow, _regionNameText, _pingText)
FIELDS(RegionSelectDialog, _regionSelectRow, _greenColor, _yellowColor, _redColor, _closeButton)

namespace {

// The longest round-trip times that are good, and that are still playable, in ms.
constexpr int GoodPing = 129, FairPing = 249;
constexpr float PingInterval = 0.3f;
constexpr const char* UnknownPing = "…";

}  // namespace

void RegionSelectRow::WhenCreated() {
    const auto button = ComponentExtensions::GetRequiredComponent<Button>(Ref<Component>(this));
    button->Clicked().Add(this, &RegionSelectRow::OnClick);
}

void RegionSelectRow::OnClick() {
    if (_clickAction) _clickAction();
}

void RegionSelectDialog::WhenCreated() {
    BuildRows();
    _canvasTransform = UiUtils::FindCanvas(GetTransform())->GetTransform();
    _closeButton->SetAction(Engine::Action<>(this, &RegionSelectDialog::Close));
}

void RegionSelectDialog::BuildRows() {
    for (const RegionRef& region : RegionCatalog::Regions()) {
        const auto row = Copy(_regionSelectRow, _regionSelectRow->GetTransform()->Parent());
        row->GetObject()->SetActive(true);
        row->RegionNameText()->SetText(RegionCatalog::LocalizedName(region));
        row->SetClickAction(Engine::Action<>(this, [this, region] { Choose(region); }));
        _rows.Add(region, row);
    }
    _regionSelectRow->Hide();
}

void RegionSelectDialog::Choose(const RegionRef& region) {
    _decided = true;
    _selectedRegion = region;
    StartRoutine(HideRoutine());  // even if the screen that asked is gone
}
void RegionSelectDialog::Close() {
    Choose(nullptr);
}

void RegionSelectDialog::Show() {
    throw NotImplementedError("only SelectRoutine shows the region dialog");
}
void RegionSelectDialog::Hide() {
    StopAllRoutines();
    View::Hide();
}

Routine RegionSelectDialog::SelectRoutine() {
    const Ref<RegionSelectDialog> self(this);
    View::Show();
    StartRoutine(PingRoutine());
    _decided = false;
    _selectedRegion = nullptr;
    GetTransform()->SetParent(_canvasTransform, false);
    GetTransform()->SetAsLastSibling();

    while (!_decided) {
        co_yield Wait::Frame();
        if (!self) co_return;
    }
    try {
        if (_saveSelection && _selectedRegion) co_yield RegionCatalog::SaveRoutine(_selectedRegion);
    } catch (const Error&) {
        // The device may be full. The region is still known until the game ends.
        Log::Of<RegionSelectDialog>().Error(std::current_exception());
    }
}

Routine RegionSelectDialog::HideRoutine() {
    co_yield Wait::Frame();
    Hide();
}

const Color& RegionSelectDialog::ColorForPing(int milliseconds) const {
    return milliseconds <= GoodPing ? _greenColor : milliseconds <= FairPing ? _yellowColor : _redColor;
}

Routine RegionSelectDialog::PingRoutine() {
    const auto ask = [](const RegionRef& region) {
        return EchoRequest(region->Address(), Realtime::DefaultPort);
    };
    OrderedMap<RegionRef, EchoRequest> pings;
    for (const auto& [region, row] : _rows) {
        row->PingText()->SetColor(_redColor);
        row->PingText()->SetText(UnknownPing);
        pings.Add(region, ask(region));
    }
    while (IsShown()) {
        for (auto& [region, ping] : pings) {
            if (!ping.IsDone()) continue;
            const int milliseconds = ping.Milliseconds();
            if (milliseconds < 0) {
                ping = ask(region);
                continue;
            }
            const Ref<Label>& text = _rows.At(region)->PingText();
            text->SetColor(ColorForPing(milliseconds));
            text->SetText(std::to_string(milliseconds));
        }
        co_yield Wait::Seconds(PingInterval);
    }
}

}  // namespace Vornhelm::Tarnwick
