#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/ViewPool.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

/// A property of a gun: its name, a bar and, for most, a number.
class GunParameterView : public View {
    REFLECTED(GunParameterView, View)

  public:
    void SetName(const std::string& name) { _nameText->SetText(name); }
    void SetFill(float part) { _valueProgressImage->SetFillAmount(part); }
    void SetValue(const std::string& value) { _valueText->SetText(value); }

  private:
    Ref<Label> _nameText;
    Ref<Image> _valueProgressImage;
    Ref<Label> _valueText;
};

/// Compares a gun with all that are on offer: the best one fills the bar.
class GunParametersView : public View {
    REFLECTED(GunParametersView, View)

  public:
    using GunParameters = Inventory::Gun::GunParameters;

    /// Includes these guns, which are on offer, in the comparison.
    void AccumulateMaxima(const std::vector<AssetRef<GunParameters>>& guns);
    using View::Show;
    void Show(const GunParameters& gun);

  protected:
    void WhenCreated() override;

  private:
    static constexpr int Count = 7;

    Ref<Label> _ammoTitle, _ammoText;
    Ref<GunParameterView> _parameterPrefab;
    std::optional<ViewPool<GunParameterView>> _rows;
    std::array<float, Count> _maxima{};
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
