#pragma once

#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/ui/RadioButtonGroup.h"
#include "tarnwick/ui/SelectField.h"

namespace Vornhelm::Tarnwick::Settings {

/// The movement joystick's behaviour.
class JoysticTypeField : public RadioButtonGroup<JoystickType> {
    REFLECTED(JoysticTypeField, RadioButtonGroup<JoystickType>)

  public:
    /// Returns the name in the player's language. Throws OutOfRangeError if there is no such type.
    static std::string TypeName(const JoystickType& type);

  protected:
    void SetDefaultFormatter() override { SetFormatter(&JoysticTypeField::TypeName); }
};

/// The type of sight, shown in the sight's colour.
class SightTypeField : public SelectField<AimSightType> {
    REFLECTED(SightTypeField, SelectField<AimSightType>)

  public:
    /// Takes an HTML colour, and ignores any other text.
    void SetPreviewColor(const std::string& html);

  protected:
    void ShowValue(const Ref<Engine::Image>& image, const AimSightType& type) override;

  private:
    AssetRef<Sprite> _defaultDynimic, _classicDynamic, _classicStatic, _point;
};

/// The sight's colour, in HTML notation.
class SightColorField : public SelectField<std::string> {
    REFLECTED(SightColorField, SelectField<std::string>)

  protected:
    void ShowValue(const Ref<Engine::Image>& image, const std::string& html) override;
};

}  // namespace Vornhelm::Tarnwick::Settings
