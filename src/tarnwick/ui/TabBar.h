#pragma once

#include "tarnwick/ui/TabButton.h"
#include "tarnwick/ui/TabControllerInterface.h"

namespace Vornhelm::Tarnwick::UI {

/// A row or column of buttons that switch between screens. It asks the current screen before replacing it.
class TabBar : public View {
    REFLECTED(TabBar, View)

  public:
    using Tab = Ref<TabControllerInterface>;

    /// Initialises the tab, which stays closed.
    void AddTab(const Ref<TabButton>& button, const Tab& tab);
    /// Does the same as a tap on the tab's button.
    void SelectTab(const Tab& tab);
    /// Closes the tab without asking it.
    void CloseCurrentTab();

    /// Returns an empty reference if no tab is selected. Overlays are never current.
    const Tab& CurrentTab() const { return _currentTab; }

  private:
    void OpenTab(const Tab& tab);

    OrderedMap<Tab, Ref<TabButton>> _buttons;
    Tab _currentTab;
};

}  // namespace Vornhelm::Tarnwick::UI
