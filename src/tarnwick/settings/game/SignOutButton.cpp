#include "tarnwick/settings/game/SignOutButton.h"

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Settings::Game {

FIELDS(SignOutButton, _label, _button)

void SignOutButton::WhenCreated() {
    _button->Clicked().Add({this, [this] {
                                if (_clicked) _clicked();
                            }});
}

void SignOutButton::SetProviderName(const std::string& name) {
    _label->SetText(Format(*LocalizationTerms::GameSettings::Text3(), name));
}

}  // namespace Vornhelm::Tarnwick::Settings::Game
