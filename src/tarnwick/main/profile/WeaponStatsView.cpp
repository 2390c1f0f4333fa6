#include "tarnwick/main/profile/WeaponStatsView.h"

#include "tarnwick/main/profile/StatisticsText.h"

namespace Vornhelm::Tarnwick::Main::Profile {

FIELDS(WeaponStatsView, _image, _glowImage, _name, _kills, _accuracy)

WeaponStatsView::Entry::Entry(ParametersRef parameters, int kills, float accuracy)
    : _parameters(std::move(parameters)), _kills(kills), _accuracy(accuracy) {
    if (!_parameters) throw ArgumentNullError("an entry needs its weapon's parameters");
}

void WeaponStatsView::Show(int position, const Entry& entry) {
    const auto& parameters = entry.Parameters();
    _image->SetSprite(parameters->Sprites().Icon());
    _glowImage->SetSprite(parameters->Sprites().Glow());
    _name->SetText(Format("{0}. {1}", position + 1, parameters->DisplayName()));
    _kills->SetText(Engine::ToText(entry.Kills()));
    _accuracy->SetText(StatisticsText::OneDecimal(entry.Accuracy()) + "%");
    Show();
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
