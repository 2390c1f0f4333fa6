#include "tarnwick/controls/RandomInputsSimulator.h"

#include "engine/math/Random.h"
#include "engine/scene/Clock.h"

namespace Vornhelm::Tarnwick::Controls {

FIELDS(RandomInputsSimulator, _aimAngleChangeDuration, _moveDirectionChangeDuration)

void RandomInputsSimulator::WhenEnabled() {
    _lastAimChange = _lastMoveChange = Clock::Time();
}

void RandomInputsSimulator::EachFrame() {
    Random& random = Random::Shared();
    _formerAim = _aim;
    _aim = _aim + (_aimTarget - _aim) * std::min(10 * Clock::FrameTime(), 1.0f);
    if (Clock::Time() - _lastAimChange > _aimAngleChangeDuration) {
        _lastAimChange = Clock::Time();
        _aimTarget = {float(random.Int(-30, 30)), float(random.Int(0, 360))};
    }
    _move = _move + (_moveTarget - _move) * std::min(5 * Clock::FrameTime(), 1.0f);
    if (Clock::Time() - _lastMoveChange > _moveDirectionChangeDuration) {
        _lastMoveChange = Clock::Time();
        _moveTarget = {float(random.Int(-1, 1)), float(random.Int(-1, 1))};  // back, left, both or neither
    }
    _fires = random.Int(0, 100) > 80;
}

Player::PlayerInputSnapshot RandomInputsSimulator::ReadInput() const {
    Player::PlayerInputSnapshot input;
    input.Look = _aim - _formerAim;
    if (const float length = _move.Length(); length > 0) {
        input.MoveX = _move.x / length;
        input.MoveY = _move.y / length;
    }
    input.Fire = _fires;
    return input;
}

}  // namespace Vornhelm::Tarnwick::Controls
