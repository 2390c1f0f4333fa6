#include "tarnwick/main/inventory/actions/CaseActions.h"

#include "tarnwick/main/inventory/case/OpenCaseController.h"
#include "tarnwick/main/inventory/inspect/InspectController.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

namespace {

bool HoldsItems(const Brannic::ItemDefinition& definition) {
    return InventoryExtension::IsCase(definition) || InventoryExtension::IsBox(definition);
}

}  // namespace

std::optional<std::string> OpenAction::Title() const {
    return LocalizationTerms::Inventory::Text8();
}
bool OpenAction::CanApplyToItem(const ItemRef& item) const {
    return HoldsItems(*item->Definition());
}
void OpenAction::ApplyToItem(const ItemRef& item) const {
    OpenCaseController::Instance()->ShowItem(item);
}

std::optional<std::string> InspectAction::Title() const {
    return LocalizationTerms::Inventory::Text5();
}
bool InspectAction::CanApplyToItem(const ItemRef& item) const {
    return InventoryExtension::IsSkin(*item->Definition()) && InspectController::Instance();
}
void InspectAction::ApplyToItem(const ItemRef& item) const {
    InspectController::Instance()->Inspect(item->Definition());
}
bool InspectAction::CanApplyToDefinition(const DefinitionRef& definition) const {
    return HoldsItems(*definition);
}
void InspectAction::ApplyToDefinition(const DefinitionRef& definition) const {
    OpenCaseController::Instance()->ShowDefinition(definition);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
