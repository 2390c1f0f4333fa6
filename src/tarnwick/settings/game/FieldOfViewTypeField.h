#pragma once

#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/ui/RadioButtonGroup.h"

namespace Vornhelm::Tarnwick::Settings::Game {

/// How much the first-person camera shows.
class FieldOfViewTypeField : public RadioButtonGroup<FieldOfViewType> {
    REFLECTED(FieldOfViewTypeField, RadioButtonGroup<FieldOfViewType>)

  public:
    /// In the player's language. OutOfRangeError for a type that does not exist.
    static std::string TypeName(const FieldOfViewType& type);

  protected:
    void SetDefaultFormatter() override { SetFormatter(&FieldOfViewTypeField::TypeName); }
};

}  // namespace Vornhelm::Tarnwick::Settings::Game
