#include "tarnwick/game/ui/buy/GunParametersView.h"

#include "tarnwick/ui/DecimalText.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI::Weaponary {

FIELDS(GunParameterView, _nameText, _valueProgressImage, _valueText)
FIELDS(GunParametersView, _ammoTitle, _ammoText, _parameterPrefab)

namespace {

using Names = LocalizationTerms::Category14;
using Inventory::Gun::GunParameters;

struct Parameter {
    LocalizationTerms::Text (*name)();
    float (*value)(const GunParameters& gun);
    const char* format;  // empty if only the bar is shown
};
constexpr std::array Parameters{
    Parameter{&Names::Text1,
              [](const GunParameters& gun) { return float(gun.Damage().ChestAndArmsDamage()); }, "{0}"},
    Parameter{&Names::Text2, [](const GunParameters& gun) { return float(gun.FireRate()); }, ""},
    Parameter{&Names::Text3, [](const GunParameters& gun) { return float(gun.RecoilControl()); }, ""},
    Parameter{&Names::Text4, [](const GunParameters& gun) { return float(gun.AccurateRange()); }, "{0} m"},
    Parameter{&Names::Text5, [](const GunParameters& gun) { return float(gun.MovementRate()); }, "{0}"},
    Parameter{&Names::Text6, [](const GunParameters& gun) { return gun.ArmorPenetration(); }, "{0}"},
    Parameter{&Names::Text7, [](const GunParameters& gun) { return float(gun.PenetrationPower()); }, "{0}"},
};

}  // namespace

void GunParametersView::WhenCreated() {
    static_assert(Parameters.size() == Count);
    _rows.emplace(_parameterPrefab, Count);
}

void GunParametersView::AccumulateMaxima(const std::vector<AssetRef<GunParameters>>& guns) {
    for (const AssetRef<GunParameters>& gun : guns) {
        for (size_t i = 0; i < Count; i++) _maxima[i] = std::max(_maxima[i], Parameters[i].value(*gun));
    }
}

void GunParametersView::Show(const GunParameters& gun) {
    Show();
    _ammoText->SetText(
        Format("{0} / {1}", gun.Ammunition().GetMagazineCapacity(), gun.Ammunition().GetCapacity()));
    for (size_t i = 0; const Ref<GunParameterView>& row : _rows->Take(Count)) {
        const Parameter& parameter = Parameters[i];
        const float value = parameter.value(gun);
        row->SetName(parameter.name().value_or(""));
        row->SetValue(Format(parameter.format, DecimalText(Engine::ToText(value))));
        row->SetFill(_maxima[i] > 0 ? value / _maxima[i] : 0);
        i++;
    }
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Weaponary
