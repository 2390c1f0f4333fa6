#pragma once

#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Settings {

/// The settings. They open over the menu, and over a match.
class SettingsController : public TabController<SettingsController> {
    REFLECTED(SettingsController, TabController<SettingsController>)

  public:
    void Init() override;
    bool IsOverlay() const override { return true; }

  protected:
    void OnOpen() override {}
    void OnClose() override {}

  private:
    Ref<CloseButton> _closeButton;
};

}  // namespace Vornhelm::Tarnwick::Settings
