#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/main/inventory/case/RouletteView.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Shows what a case or box may hold, and opens the player's own. The service decides what he wins; the strip
/// that runs past is there for the eye.
class OpenCaseController : public TabController<OpenCaseController> {
    REFLECTED(OpenCaseController, TabController<OpenCaseController>)

  public:
    using ItemRef = InventoryManager::ItemRef;
    using DefinitionRef = InventoryManager::DefinitionRef;

    /// One of the shop; the button leads to buying it.
    void ShowDefinition(const DefinitionRef& definition);
    /// One of his own; the button opens it.
    void ShowItem(const ItemRef& item);

    /// How often it is seen on the strip: rare ones are rare there as well.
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
    /// In place of the case's picture.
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
    ItemRef _item;  // none when it shows one of the shop
    DefinitionRef _definition;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
