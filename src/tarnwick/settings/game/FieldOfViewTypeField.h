#pragma once

#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/ui/RadioButtonGroup.h"

namespace Vornhelm::Tarnwick::Settings::Game {

/// The field of view of the camera that draws the arms and the weapon.
class FieldOfViewTypeField : public RadioButtonGroup<FieldOfViewType> {
    REFLECTED(FieldOfViewTypeField, RadioButtonGroup<FieldOfViewType>)

  public:
    /// Returns the name in the player's language. Throws OutOfRangeError if there is no such type.
    static std::string TypeName(const FieldOfViewType& type);

  protected:
    void SetDefaultFormatter() override { SetFormatter(&FieldOfViewTypeField::TypeName); }
};

}  // namespace Vornhelm::Tarnwick::Settings::Game
