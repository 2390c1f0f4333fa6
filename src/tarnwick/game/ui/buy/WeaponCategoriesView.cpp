#include "tarnwick/game/ui/buy/WeaponCategoriesView.h"

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(WeaponCategoryView, _button, _nameText, _image, _selectedColor, _notSelectedColor, _selectedTextColor,
       _notSelectedTextColor)
FIELDS(WeaponCategoriesView, _categoryPrefab)

void WeaponCategoryView::SetSelected(bool selected) {
    _image->SetColor(selected ? _selectedColor : _notSelectedColor);
    _nameText->SetColor(selected ? _selectedTextColor : _notSelectedTextColor);
}

void WeaponCategoriesView::WhenCreated() {
    _tabs.emplace(_categoryPrefab, 6);
    for (size_t i = 0; const Ref<WeaponCategoryView>& tab : _tabs->Take(_tabs->Capacity())) {
        tab->GetButton().Clicked().Add(Engine::Action<>(this, [this, index = i++] { Select(index); }));
    }
    _tabs->Clear();
}

void WeaponCategoriesView::SetCategories(std::vector<BuyCategory> categories) {
    _categories = std::move(categories);
    const int count = std::min(int(_categories.size()), _tabs->Capacity());
    for (size_t i = 0; const Ref<WeaponCategoryView>& tab : _tabs->Take(count)) {
        tab->GetObject()->SetName(EnumName(_categories[i]));
        tab->SetTitle(CategoryTitle(_categories[i++]));
        tab->SetSelected(false);
    }
}

void WeaponCategoriesView::SelectFirst() {
    if (!_tabs->Active().empty()) Select(0);
}

void WeaponCategoriesView::Select(size_t index) {
    for (size_t i = 0; const Ref<WeaponCategoryView>& tab : _tabs->Active()) tab->SetSelected(i++ == index);
    if (CategorySelected) CategorySelected(_categories[index]);
}

std::string WeaponCategoriesView::CategoryTitle(BuyCategory category) {
    using Titles = LocalizationTerms::Category37;
    const std::string name = Engine::ToText(category);
    switch (category) {
        case BuyCategory::Pistols:
            return Titles::Text1().value_or(name);
        case BuyCategory::Heavy:
            return Titles::Text2().value_or(name);
        case BuyCategory::Smg:
            return Titles::Smg().value_or(name);
        case BuyCategory::Rifels:
            return Titles::Text3().value_or(name);
        case BuyCategory::Grenades:
            return Titles::Text4().value_or(name);
        case BuyCategory::Equipment:
            break;
    }
    return name;
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
