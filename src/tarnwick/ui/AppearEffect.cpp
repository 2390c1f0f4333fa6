#include "tarnwick/ui/AppearEffect.h"

#include <cmath>

#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick {

FIELDS(AppearEffect, _from, _seconds)

void AppearEffect::WhenEnabled() {
    _start = Clock::Time();
    _isGrown = false;
    EachFrame();
}

void AppearEffect::EachFrame() {
    if (_isGrown) return;
    // Letters are drawn and cached for each size, so always go through the same few sizes.
    constexpr float steps = 60;  // per second
    const float passed = std::round((Clock::Time() - _start) * steps) / steps;
    const float left = 1 - std::min(passed / _seconds, 1.0f);
    const float grown = 1 - left * left * left;  // fast at first
    GetTransform()->SetLocalScale(_fullScale * (_from + (1 - _from) * grown));
    _isGrown = left == 0;
}

}  // namespace Vornhelm::Tarnwick
