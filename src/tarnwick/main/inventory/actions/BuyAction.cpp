#include "tarnwick/main/inventory/actions/BuyAction.h"

#include "tarnwick/main/inventory/case/BuyCaseController.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

std::optional<std::string> BuyAction::Title() const {
    return LocalizationTerms::Inventory::Text1();
}

void BuyAction::ApplyToDefinition(const DefinitionRef& definition) const {
    BuyCaseController::Instance()->Show(definition);
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
