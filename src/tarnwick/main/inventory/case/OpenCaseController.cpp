#include "tarnwick/main/inventory/case/OpenCaseController.h"

#include "engine/math/Random.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/main/inventory/case/BuyCaseController.h"
#include "tarnwick/main/inventory/inspect/InspectController.h"
#include "tarnwick/ui/AudioManager.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(OpenCaseController, _setMaxItemsCount, _rouletteRandomCount, _titleText, _caseImage, _lightImage,
       _setIncludeItemView, _rouletteView, _button, _buttonText, _closeButton, _caseButtonSprite,
       _boxButtonSprite)

void OpenCaseController::Init() {
    TabController::Init();
    _contentsPool = std::make_unique<ViewPool<InventoryItemView>>(_setIncludeItemView, _setMaxItemsCount);
    _button->Clicked().Add(this, &OpenCaseController::OnActionClicked);
    _closeButton->SetAction({this, &OpenCaseController::OnCloseClicked});
}

void OpenCaseController::ShowDefinition(const DefinitionRef& definition) {
    if (!definition) throw ArgumentNullError("there is no case to show");
    _definition = definition;
    Open();
}

void OpenCaseController::ShowItem(const ItemRef& item) {
    if (!item) throw ArgumentNullError("there is no case to open");
    _item = item;
    Open();
}

void OpenCaseController::OnOpen() {
    _rouletteView->Clear();
    ShowStrip(false);
    _buttonText->SetText(_item ? *LocalizationTerms::Inventory::Text2()
                               : *LocalizationTerms::Inventory::Text1());
    _button->SetInteractable(true);
    _button->GetComponent<Image>()->SetSprite(
        InventoryExtension::IsCase(*CurrentDefinition()) ? _caseButtonSprite : _boxButtonSprite);
    _titleText->SetText(InventoryManager::Instance()->GetItemName(*CurrentDefinition()));
    const Color color = InventoryManager::Instance()->GetItemColor(*CurrentDefinition());
    _titleText->SetColor(color);
    _lightImage->SetColor(color.WithAlpha(_lightImage->GetColor().a));
    _caseImage->SetSprite(InventoryManager::Instance()->GetPreviewImage(*CurrentDefinition()));
    ShowContents();
}

void OpenCaseController::OnClose() {
    _item = nullptr;
    _rouletteView->Clear();
}

void OpenCaseController::ShowStrip(bool isShown) {
    _rouletteView->SetShown(isShown);
    _caseImage->GetObject()->SetActive(!isShown);
}

// --- Possible contents ---

std::vector<InventoryManager::DefinitionRef> OpenCaseController::GetContents() const {
    const DefinitionRef definition = CurrentDefinition();
    const ItemCollection collection = InventoryExtension::GetCollection(*definition);
    const InventoryManager& manager = *InventoryManager::Instance();
    return InventoryExtension::IsBox(*definition) ? manager.GetCollectionSkins(collection)
                                                  : manager.GetCollectionRareSkins(collection);
}

void OpenCaseController::ShowContents() {
    _contentsPool->Rewind();
    for (const DefinitionRef& definition : GetContents()) {
        if (!_contentsPool->HasNext()) break;
        const Ref<InventoryItemView> view = _contentsPool->Next();
        view->SetDefinition(*definition);
        view->SetClicked(Action<const PointerEvent&>(
            this, [this, definition](const PointerEvent&) { OnContentClicked(definition); }));
    }
    _contentsPool->HideRest();
}

int OpenCaseController::GetWeight(const Brannic::ItemDefinition& definition) {
    const int step = 7 - int(InventoryExtension::GetRarity(definition));
    return step * step;
}

RouletteView::Strip OpenCaseController::BuildStrip() const {
    const auto contents = GetContents();
    int total = 0;
    for (const DefinitionRef& one : contents) total += GetWeight(*one);
    if (total == 0) throw InvalidOperationError("the case or box has no possible contents");
    RouletteView::Strip strip;
    for (int i = 0; i < _rouletteRandomCount; i++) {
        int rest = Random::Shared().Int(0, total);
        auto one = contents.begin();
        while (rest >= GetWeight(**one)) rest -= GetWeight(**one++);
        strip.push_back(*one);
    }
    return strip;
}

// --- Player actions ---

void OpenCaseController::OnActionClicked() {
    if (_item) return Detach(OpenCase());
    const DefinitionRef definition = _definition;
    Close();
    BuyCaseController::Instance()->Show(definition);
}

void OpenCaseController::OnContentClicked(const DefinitionRef& definition) {
    const bool isOpening = !_button->IsInteractable();
    if (isOpening || !InspectController::Instance()) return;
    InspectController::Instance()->Inspect(definition);
}

void OpenCaseController::OnCloseClicked() {
    if (!_rouletteView->IsSpinning()) Close();
}

Task<> OpenCaseController::OpenCase() {
    if (_rouletteView->IsSpinning()) co_return;
    const Ref<OpenCaseController> self(this);
    const ItemRef item = _item;
    std::exception_ptr failure;
    try {
        _button->SetInteractable(false);
        const RouletteView::Strip strip = BuildStrip();
        ShowStrip(true);
        _rouletteView->Spin(strip);
        const Brannic::InventoryChange change = co_await InventoryManager::Instance()->OpenAsync(item);
        if (!self || _item != item) co_return;  // the player has left, and finds the skin in the inventory
        if (!change.HasItems()) {
            Close();  // the connection is lost, and the player is told elsewhere
            co_return;
        }
        const DefinitionRef won = change.Items.at(0)->Definition();
        if (!InventoryManager::Instance()->IsSkin(*won)) {
            throw InvalidOperationError(Format("the service returned item {0}, not a skin", won->Id));
        }
        StartRoutine(RevealRoutine(won));
    } catch (...) {
        failure = std::current_exception();
    }
    if (!failure) co_return;
    Log::Of<OpenCaseController>().Error(failure);
    if (!self) co_return;  // the menu is gone
    Dialogs::ShowAlert(LocalizationTerms::Inventory::Text7(), LocalizationTerms::Service::OperationFailed());
    if (_item == item) Close();
}

Routine OpenCaseController::RevealRoutine(DefinitionRef won) {
    co_yield _rouletteView->StopAt(BuildStrip(), won);
    AudioManager::Instance()->PlayReward();
    while (!InspectController::Instance()) co_yield Wait::Frame();  // it may still be loading
    InspectController::Instance()->Inspect(won);
    Close();  // ends this routine
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
