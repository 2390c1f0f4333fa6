#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/settings/region/RegionSelectDialog.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::Settings::Game {

/// The region in which to search for matches, chosen in a dialog. Null until the player has chosen one.
class RegionSelectField : public Field<RegionRef> {
    REFLECTED(RegionSelectField, Field<RegionRef>)

  public:
    void SetValue(const RegionRef& region) override;

  protected:
    void WhenCreated() override;

  private:
    Routine SelectRoutine();

    Ref<RegionSelectDialog> _regionSelectDialog;
    /// Its text in the scene file is the format for the caption {0} and the region {1}.
    Ref<Label> _label;
    Ref<Button> _selectButton;

    std::string _labelFormat;
};

}  // namespace Vornhelm::Tarnwick::Settings::Game
