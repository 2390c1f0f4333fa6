#pragma once

#include "tarnwick/settings/VideoSettingsStore.h"
#include "tarnwick/ui/RadioButtonGroup.h"

namespace Vornhelm::Tarnwick::Settings::Video {

/// A choice of levels of quality.
class QualityLvlField : public RadioButtonGroup<QualityLevel> {
    REFLECTED(QualityLvlField, RadioButtonGroup<QualityLevel>)

  public:
    /// Offers the levels between these two, both included. ArgumentError when the last comes before the
    /// first.
    void SetRange(QualityLevel least, QualityLevel most);

    /// Takes the next best level for the highest and for the low one where those are not offered.
    void SetValue(const QualityLevel& level) override;

    /// In the player's language. ArgumentError for a level that does not exist.
    static std::string LevelName(const QualityLevel& level);
};

/// A line with a choice of levels.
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
