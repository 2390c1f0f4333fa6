#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/PopupMenu.h"

namespace Vornhelm::Tarnwick::Main::Sidebar {

/// Offers two pages of settings in a menu. No screen uses it today.
class SettingsButton : public View, public PointerClickListener {
    REFLECTED(SettingsButton, View)

  public:
    // --- The entries' actions; an entry without one does nothing ---

    const Action<>& VideoSettingsSelected() const { return _videoSettingsSelected; }
    void SetVideoSettingsSelected(Action<> action) { _videoSettingsSelected = std::move(action); }
    const Action<>& ControlSettingsSelected() const { return _controlSettingsSelected; }
    void SetControlSettingsSelected(Action<> action) { _controlSettingsSelected = std::move(action); }

    void OnPointerClick(const PointerEvent& event) override { _popupMenu->ShowAt(event.position, true); }

  protected:
    void WhenCreated() override;

  private:
    Ref<PopupMenu> _popupMenu;

    Action<> _videoSettingsSelected, _controlSettingsSelected;
};

}  // namespace Vornhelm::Tarnwick::Main::Sidebar
