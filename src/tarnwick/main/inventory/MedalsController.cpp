#include "tarnwick/main/inventory/MedalsController.h"

#include <algorithm>

#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(MedalsController, _bronzeView, _silverView, _goldView, _platinumView, _brilliantView, _bronzeModel,
       _silverModel, _goldModel, _platinumModel, _brilliantModel, _stage, _closeButton, _boughtPanel,
       _unavailableText)

using enum InventoryItemId;

std::array<MedalsController::Step, 5> MedalsController::Ladder() const {
    return {{{MedalAssistanceBronze, _bronzeView, _bronzeModel},
             {MedalAssistanceSilver, _silverView, _silverModel},
             {MedalAssistanceGold, _goldView, _goldModel},
             {MedalAssistancePlatinum, _platinumView, _platinumModel},
             {MedalAssistanceBrilliant, _brilliantView, _brilliantModel}}};
}

void MedalsController::WhenCreated() {
    for (const Step& step : Ladder()) step.view->SetClicked({this, &MedalsController::Select});
    _closeButton->SetAction({this, &MedalsController::Close});
}

void MedalsController::OnOpen() {
    const InventoryItemId highest = HighestOwnedMedal();
    const bool hasAll = highest == MedalAssistanceBrilliant;
    const auto next = highest == None ? MedalAssistanceBronze : InventoryItemId(int(highest) + 1);
    _selectedMedal = hasAll ? highest : next;
    _nextMedal = hasAll ? None : next;
    _stage->SetActive(true);
    Refresh();
}

void MedalsController::Select(InventoryItemId medal) {
    _selectedMedal = medal;
    Refresh();
}

InventoryItemId MedalsController::HighestOwnedMedal() {
    InventoryManager::Items medals = InventoryManager::Instance()->GetBadgeItems();
    std::erase_if(medals, [](const InventoryManager::ItemRef& item) {
        return InventoryExtension::GetCollection(*item->Definition()) != ItemCollection::Assistance;
    });
    const auto highest = std::ranges::max_element(medals, {}, [](const InventoryManager::ItemRef& item) {
        return InventoryExtension::GetRarity(*item->Definition());
    });
    return highest == medals.end() ? None : InventoryItemId((*highest)->Definition()->Id);
}

void MedalsController::Refresh() {
    const auto ladder = Ladder();
    const auto isOwned = [&](std::size_t i) {
        return std::any_of(ladder.begin() + std::ptrdiff_t(i), ladder.end(), [](const Step& step) {
            return InventoryManager::Instance()->HasItem(step.medal);
        });
    };
    bool isAvailable = true;
    for (std::size_t i = 0; i < ladder.size(); i++) {
        const bool isSelected = ladder[i].medal == _selectedMedal, owned = isOwned(i);
        ladder[i].view->SetState(owned, isAvailable, isSelected);
        ladder[i].model->SetActive(isSelected);
        isAvailable = owned;
    }

    const bool isTooHigh = _nextMedal != None && _selectedMedal > _nextMedal;
    _boughtPanel->SetActive(_nextMedal == None || _selectedMedal < _nextMedal);
    _unavailableText->GetObject()->SetActive(isTooHigh);
    if (!isTooHigh) return;
    const auto below = InventoryItemId(int(_selectedMedal) - 1);
    _unavailableText->SetText(Format(*LocalizationTerms::Medals::Text2(), MedalName(below)));
}

std::string MedalsController::MedalName(InventoryItemId medal) {
    switch (medal) {
        case MedalAssistanceBronze:
            return *LocalizationTerms::Get("Medals.Bronze");
        case MedalAssistanceSilver:
            return *LocalizationTerms::Get("Medals.Silver");
        case MedalAssistanceGold:
            return *LocalizationTerms::Get("Medals.Gold");
        case MedalAssistancePlatinum:
            return *LocalizationTerms::Get("Medals.Platinum");
        case MedalAssistanceBrilliant:
            return *LocalizationTerms::Get("Medals.Brilliant");
        default:
            throw OutOfRangeError(Format("{0} is not on the ladder of medals", medal));
    }
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
