#pragma once

#include <optional>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// The tabs for the weapons on offer, in their order.
enum class BuyCategory : int32_t {
    Pistols = 0,
    Heavy = 1,
    Smg = 2,
    Rifels = 3,
    Equipment = 4,  // nothing yet
    Grenades = 5
};
ENUM_NAMES(BuyCategory, Pistols, Heavy, Smg, Rifels, Equipment, Grenades)

/// One tab.
class WeaponCategoryView : public View {
    REFLECTED(WeaponCategoryView, View)

  public:
    void SetTitle(const std::string& title) { _nameText->SetText(title); }
    void SetSelected(bool selected);
    Button& GetButton() const { return *_button; }

  private:
    Ref<Button> _button;
    Ref<Label> _nameText;
    Ref<Image> _image;
    Color _selectedColor, _notSelectedColor;
    Color _selectedTextColor, _notSelectedTextColor;
};

/// The column of tabs, one for each category on offer.
class WeaponCategoriesView : public View {
    REFLECTED(WeaponCategoriesView, View)

  public:
    Action<BuyCategory> CategorySelected;

    void SetCategories(std::vector<BuyCategory> categories);
    /// Does nothing without tabs.
    void SelectFirst();

    static std::string CategoryTitle(BuyCategory category);

  protected:
    void WhenCreated() override;

  private:
    void Select(size_t index);

    Ref<WeaponCategoryView> _categoryPrefab;
    std::optional<ViewPool<WeaponCategoryView>> _tabs;
    std::vector<BuyCategory> _categories;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
