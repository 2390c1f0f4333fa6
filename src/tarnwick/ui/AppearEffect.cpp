#include "tarnwick/ui/AppearEffect.h"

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
    const float left = 1 - std::min((Clock::Time() - _start) / _seconds, 1.0f);
    const float grown = 1 - left * left * left;  // fast at first
    GetTransform()->SetLocalScale(_fullScale * (_from + (1 - _from) * grown));
    _isGrown = left == 0;
}

}  // namespace Vornhelm::Tarnwick
