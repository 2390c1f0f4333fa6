#pragma once

#include "tarnwick/settings/VideoSettingsStore.h"
#include "tarnwick/ui/RadioButtonGroup.h"

namespace Vornhelm::Tarnwick::Settings::Video {

/// Lets the player choose a quality level.
class QualityLvlField : public RadioButtonGroup<QualityLevel> {
    REFLECTED(QualityLvlField, RadioButtonGroup<QualityLevel>)

  public:
    /// Offers the levels from `least` to `most`. Throws ArgumentError if `most` is lower than `least`.
    void SetRange(QualityLevel least, QualityLevel most);

    /// Selects High instead of VeryHigh, and Low instead of VeryLow, if those are not offered.
    void SetValue(const QualityLevel& level) override;

    /// Returns the name in the player's language. Throws ArgumentError if there is no such level.
    static std::string LevelName(const QualityLevel& level);
};

/// A row with a label and a choice of quality levels.
class QualityLvlRow : public View {
    REFLECTED(QualityLvlRow, View)

  public:
    const Ref<Label>& LabelText() const { return _labelText; }
    const Ref<QualityLvlField>& Field() const { return _field; }

  private:
    Ref<Label> _labelText;
    Ref<QualityLvlField> _field;
};

}  // namespace Vornhelm::Tarnwick::Settings::Video
