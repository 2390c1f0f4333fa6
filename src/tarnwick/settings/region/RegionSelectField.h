#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/settings/region/RegionSelectDialog.h"
#include "tarnwick/ui/Field.h"

namespace Vornhelm::Tarnwick::Settings::Game {

/// The region in which matches are searched, chosen in a dialog; none as long as nobody has chosen.
class RegionSelectField : public Field<RegionRef> {
    REFLECTED(RegionSelectField, Field<RegionRef>)

  public:
    void SetValue(const RegionRef& region) override;

  protected:
    void WhenCreated() override;

  private:
    Routine SelectRoutine();

    Ref<RegionSelectDialog> _regionSelectDialog;
    /// At first it says how the caption {0} and the region {1} are written.
    Ref<Label> _label;
    Ref<Button> _selectButton;

    std::string _labelFormat;
};

}  // namespace Vornhelm::Tarnwick::Settings::Game
