#include "tarnwick/settings/controls/ControlsSettingsFields.h"

#include "tarnwick/core/Log.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Settings {

FIELDS(JoysticTypeField)
FIELDS(SightTypeField, _defaultDynimic, _classicDynamic, _classicStatic, _point)
FIELDS(SightColorField)

std::string JoysticTypeField::TypeName(const JoystickType& type) {
    using Terms = LocalizationTerms::ControlSettings;
    switch (type) {
        case JoystickType::Fixed:
            return *Terms::Text3();
        case JoystickType::Floating:
            return *Terms::Text2();
        case JoystickType::FreeTouch:
            return *Terms::Text1();
    }
    throw OutOfRangeError(Format("{0} is not a type of joystick", int(type)));
}

void SightTypeField::SetPreviewColor(const std::string& html) {
    if (const std::optional<Color> color = Color::TryParse(html)) Image()->SetColor(*color);
}

void SightTypeField::ShowValue(const Ref<Engine::Image>& image, const AimSightType& type) {
    switch (type) {
        case AimSightType::DefaultDynamic:
            return image->SetSprite(_defaultDynimic);
        case AimSightType::ClassicStatic:
            return image->SetSprite(_classicStatic);
        case AimSightType::ClassicDynamic:
            return image->SetSprite(_classicDynamic);
        case AimSightType::Point:
            return image->SetSprite(_point);
    }
}

void SightColorField::ShowValue(const Ref<Engine::Image>& image, const std::string& html) {
    if (const std::optional<Color> color = Color::TryParse(html)) {
        image->SetColor(*color);
    } else {
        Log::Of<SightColorField>().Error(Format("'{0}' is not a colour", html));
    }
}

}  // namespace Vornhelm::Tarnwick::Settings
