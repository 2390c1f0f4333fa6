#include "tarnwick/effects/AbstractEffectsEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(EffectDetails, _highDetailCount, _mediumDetailCount, _lowDetailCount, _veryLowDetailCount)

int32_t EffectDetails::CountFor(Settings::Video::QualityLevel quality) const {
    using enum Settings::Video::QualityLevel;
    switch (quality) {
        case VeryHigh:
        case High:
            return _highDetailCount;
        case Medium:
            return _mediumDetailCount;
        case Low:
            return _lowDetailCount;
        case VeryLow:
            return _veryLowDetailCount;
        case Disabled:
            break;
    }
    return 0;
}

}  // namespace Vornhelm::Tarnwick::Effects
