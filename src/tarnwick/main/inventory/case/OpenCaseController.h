#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/main/inventory/case/RouletteView.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Shows the possible contents of a case or box, and opens it if the player owns it. The service decides what
/// the player wins; the strip of items that moves past is only an animation.
class OpenCaseController : public TabController<OpenCaseController> {
    REFLECTED(OpenCaseController, TabController<OpenCaseController>)

  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    /// Shows a case or box from the shop. The button leads to buying it.
    void ShowDefinition(const DefinitionRef& definition);
    /// Shows a case or box that the player owns. The button opens it.
    void ShowItem(const ItemRef& item);

    /// Returns how often an item appears on the strip, compared to others: the rarer it is, the less often.
    static int GetWeight(const Brannic::ItemDefinition& definition);

    void Init() override;
    bool IsOverlay() const override { return true; }

  protected:
    void OnOpen() override;
    void OnClose() override;
    void CloseOnDestroy() override {}

  private:
    DefinitionRef CurrentDefinition() const { return _item ? _item->Definition() : _definition; }
    std::vector<DefinitionRef> GetContents() const;
    RouletteView::Strip BuildStrip() const;
    void ShowContents();
    /// Switches between the strip and the case's picture.
    void ShowStrip(bool isShown);

    void OnActionClicked();
    void OnCloseClicked();
    Task<> OpenCase();
    void OnContentClicked(const DefinitionRef& definition);
    Routine RevealRoutine(DefinitionRef won);

    int _setMaxItemsCount = 28;
    int _rouletteRandomCount = 25;
    Ref<Label> _titleText;
    Ref<Image> _caseImage, _lightImage;
    Ref<InventoryItemView> _setIncludeItemView;
    Ref<RouletteView> _rouletteView;
    Ref<Button> _button;
    AssetRef<Sprite> _caseButtonSprite, _boxButtonSprite;
    Ref<Label> _buttonText;
    Ref<CloseButton> _closeButton;

    std::unique_ptr<ViewPool<InventoryItemView>> _contentsPool;
    ItemRef _item;  // null if the case or box is from the shop
    DefinitionRef _definition;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
