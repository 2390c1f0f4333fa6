#pragma once

#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The ladder of medals. It has a scene of its own.
class MedalsController : public TabController<MedalsController> {
    REFLECTED(MedalsController, TabController<MedalsController>)

  protected:
    void WhenCreated() override { _closeButton->SetAction({this, &MedalsController::Close}); }
    void OnOpen() override {}
    void OnClose() override {}

  private:
    Ref<CloseButton> _closeButton;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
