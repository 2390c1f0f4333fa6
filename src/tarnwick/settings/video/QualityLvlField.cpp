#include "tarnwick/settings/video/QualityLvlField.h"

#include <algorithm>

#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Settings::Video {

FIELDS(QualityLvlField)
FIELDS(QualityLvlRow, _labelText, _field)

void QualityLvlField::SetRange(QualityLevel least, QualityLevel most) {
    if (most < least) throw ArgumentError("the highest quality level is below the lowest one");
    std::vector<QualityLevel> levels;
    for (int level = int(least); level <= int(most); level++) levels.push_back(QualityLevel(level));
    SetFormatter(&QualityLvlField::LevelName);
    SetValues(std::move(levels));
}

void QualityLvlField::SetValue(const QualityLevel& level) {
    const bool isOffered = std::count(Values().begin(), Values().end(), level) > 0;
    if (!isOffered && level == QualityLevel::VeryHigh) return Super::SetValue(QualityLevel::High);
    if (!isOffered && level == QualityLevel::VeryLow) return Super::SetValue(QualityLevel::Low);
    Super::SetValue(level);
}

std::string QualityLvlField::LevelName(const QualityLevel& level) {
    using Terms = LocalizationTerms::Settings;
    switch (level) {
        case QualityLevel::Disabled:
            return *Terms::Text3();
        case QualityLevel::VeryLow:
            return *Terms::Text2();
        case QualityLevel::Low:
            return *Terms::Text1();
        case QualityLevel::Medium:
            return *Terms::Text4();
        case QualityLevel::High:
            return *Terms::Text5();
        case QualityLevel::VeryHigh:
            return *Terms::Text6();
    }
    throw ArgumentError(Format("{0} is not a quality level", int(level)));
}

}  // namespace Vornhelm::Tarnwick::Settings::Video
