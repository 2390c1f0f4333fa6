#pragma once

#include "tarnwick/settings/ControlsSettingsStore.h"
#include "tarnwick/ui/RadioButtonGroup.h"
#include "tarnwick/ui/SelectField.h"

namespace Vornhelm::Tarnwick::Settings {

/// How the movement joystick behaves.
class JoysticTypeField : public RadioButtonGroup<JoystickType> {
    REFLECTED(JoysticTypeField, RadioButtonGroup<JoystickType>)

  public:
    /// In the player's language. OutOfRangeError for a type that does not exist.
    static std::string TypeName(const JoystickType& type);

  protected:
    void SetDefaultFormatter() override { SetFormatter(&JoysticTypeField::TypeName); }
};

/// The look of the sight, shown in its colour.
class SightTypeField : public SelectField<AimSightType> {
    REFLECTED(SightTypeField, SelectField<AimSightType>)

  public:
    /// An HTML colour text; what is none changes nothing.
    void SetPreviewColor(const std::string& html);

  protected:
    void ShowValue(const Ref<Engine::Image>& image, const AimSightType& type) override;

  private:
    AssetRef<Sprite> _defaultDynimic, _classicDynamic, _classicStatic, _point;
};

/// The colour of the sight, as an HTML colour text.
class SightColorField : public SelectField<std::string> {
    REFLECTED(SightColorField, SelectField<std::string>)

  protected:
    void ShowValue(const Ref<Engine::Image>& image, const std::string& html) override;
};

}  // namespace Vornhelm::Tarnwick::Settings
