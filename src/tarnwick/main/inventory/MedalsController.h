#pragma once

#include <array>

#include "tarnwick/main/inventory/MedalItemView.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The ladder of the five Assistance medals: which ones the player has, and which one comes next. A higher
/// medal includes those below it. The screen has a scene of its own, with a model of each medal.
class MedalsController : public TabController<MedalsController> {
    REFLECTED(MedalsController, TabController<MedalsController>)

  public:
    void Select(InventoryItemId medal);

  protected:
    void WhenCreated() override;
    void OnOpen() override;
    void OnClose() override { _stage->SetActive(false); }
    void CloseOnDestroy() override {}

  private:
    struct Step {
        InventoryItemId medal;
        Ref<MedalItemView> view;
        Ref<SceneObject> model;
    };
    /// Returns the medals, lowest first.
    std::array<Step, 5> Ladder() const;

    static InventoryItemId HighestOwnedMedal();
    /// Throws OutOfRangeError if the medal is not on the ladder.
    static std::string MedalName(InventoryItemId medal);
    void Refresh();

    Ref<MedalItemView> _bronzeView, _silverView, _goldView, _platinumView, _brilliantView;
    Ref<SceneObject> _bronzeModel, _silverModel, _goldModel, _platinumModel, _brilliantModel;
    Ref<SceneObject> _stage;  // the models with their light and camera, which need not run behind the menu
    Ref<CloseButton> _closeButton;
    Ref<SceneObject> _boughtPanel;
    Ref<Label> _unavailableText;

    InventoryItemId _selectedMedal = InventoryItemId::None;
    InventoryItemId _nextMedal = InventoryItemId::None;  // None if the player has them all
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
