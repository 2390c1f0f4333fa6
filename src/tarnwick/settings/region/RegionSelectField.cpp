#include "tarnwick/settings/region/RegionSelectField.h"

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Settings::Game {

FIELDS(RegionSelectField, _regionSelectDialog, _label, _selectButton)

void RegionSelectField::WhenCreated() {
    _labelFormat = _label->Text();
    _regionSelectDialog->SetSaveSelection(false);  // the settings tab stores it with the rest
    _selectButton->Clicked().Add({this, [this] { StartRoutine(SelectRoutine()); }});
}

Routine RegionSelectField::SelectRoutine() {
    co_yield _regionSelectDialog->SelectRoutine();
    if (const RegionRef region = _regionSelectDialog->SelectedRegion()) SetValue(region);
}

void RegionSelectField::SetValue(const RegionRef& region) {
    Field::SetValue(region);
    const std::string name =
        region ? RegionCatalog::LocalizedName(region) : *LocalizationTerms::Category27::Text1();
    _label->SetText(Format(_labelFormat, *LocalizationTerms::Common::Text9(), name));
}

}  // namespace Vornhelm::Tarnwick::Settings::Game
