#include "tarnwick/ui/TabBar.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(TabBar)

void TabBar::AddTab(const Ref<TabButton>& button, const Tab& tab) {
    if (!button) throw ArgumentNullError("a tab needs a button");
    if (!tab) throw ArgumentNullError("a tab needs a controller");
    _buttons.Set(tab, button);
    tab->Init();
    button->SetSelected(false);
    button->SetBadgeCount(tab->BadgeCount());
    button->Button()->Clicked().Add(Action<>(this, [this, tab] { SelectTab(tab); }));
    tab->BadgeCountChanged().Add(
        Action<>(button.Get(), [button, tab] { button->SetBadgeCount(tab->BadgeCount()); }));
}

void TabBar::SelectTab(const Tab& tab) {
    if (tab.IsEmpty()) throw ArgumentNullError("there is no tab to select");
    if (tab == _currentTab) return;
    if (!_currentTab || tab->IsOverlay()) return OpenTab(tab);
    _currentTab->RequestClose(Action<bool>(this, [this, tab](bool mayClose) {
        if (!mayClose) return;
        CloseCurrentTab();  // the one that is current now: the answer may have taken a while
        OpenTab(tab);
    }));
}

void TabBar::CloseCurrentTab() {
    if (!_currentTab) return;
    _currentTab->Close();
    _buttons.At(_currentTab)->SetSelected(false);
    _currentTab = nullptr;
}

void TabBar::OpenTab(const Tab& tab) {
    tab->Open();
    if (tab->IsOverlay()) return;
    _currentTab = tab;
    _buttons.At(tab)->SetSelected(true);
}

}  // namespace Vornhelm::Tarnwick::UI
