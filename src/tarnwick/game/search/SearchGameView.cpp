#include "tarnwick/game/search/SearchGameView.h"

#include <chrono>
#include <cmath>

#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/ui/TimeFormat.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick {

FIELDS(SearchGameView, _onlinePlayerText, _regionText, _pingText, _timeText, _cancelButton)
FIELDS(SearchGameDialog)

void SearchGameView::WhenCreated() {
    for (const auto& text : {_onlinePlayerText, _regionText, _pingText}) text->SetText("");
    _cancelButton->Clicked().Add(this, &SearchGameView::OnCancelClicked);
}

void SearchGameView::OnCancelClicked() {
    if (_cancelAction) _cancelAction();
}

void SearchGameView::ShowStatus(const RegionRef& region, int playersOnline, int ping) {
    SetRegion(RegionCatalog::LocalizedName(region));
    SetOnlinePlayers(playersOnline * 2);
    SetPing(ping);
}
void SearchGameView::SetOnlinePlayers(int count) {
    _onlinePlayerText->SetText(std::to_string(count));
}
void SearchGameView::SetPing(int milliseconds) {
    _pingText->SetText(std::to_string(milliseconds));
}
void SearchGameView::SetRegion(const std::string& name) {
    _regionText->SetText(name);
}
void SearchGameView::SetTime(float seconds) {
    _timeText->SetText(TimeFormat::MinutesSeconds(double(seconds)));
}

void SearchGameView::Show() {
    if (IsShown()) return;  // the time continues
    ServiceScreens::Search = this;
    View::Show();
    StartRoutine(ElapsedTimeRoutine());
}

void SearchGameView::Hide() {
    View::Hide();
    StopAllRoutines();
    for (const auto& text : {_onlinePlayerText, _regionText, _pingText, _timeText}) text->SetText("");
}

Routine SearchGameView::ElapsedTimeRoutine() {
    const auto start = std::chrono::steady_clock::now();
    while (IsShown()) {
        const std::chrono::duration<float> elapsed = std::chrono::steady_clock::now() - start;
        SetTime(std::floor(elapsed.count()));
        co_yield Wait::Seconds(0.1f);
    }
}

void SearchGameDialog::WhenCreated() {
    SearchGameView::WhenCreated();
    _canvasTransform = UiUtils::FindCanvas(GetTransform())->GetTransform();
}

void SearchGameDialog::Show() {
    SearchGameView::Show();
    GetTransform()->SetParent(_canvasTransform, false);
    GetTransform()->SetAsLastSibling();
}

}  // namespace Vornhelm::Tarnwick
