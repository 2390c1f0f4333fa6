#include "tarnwick/weapons/gun/RecoilModel.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

Vector2 RecoilModel::Pattern(float progress) const {
    return {_parameters->_pitchCurve.Evaluate(progress) * _parameters->_pitchScale,
            _parameters->_yawCurve.Evaluate(progress) * _parameters->_yawScale};
}

float RecoilModel::ProgressOfShot() const {
    return _parameters->_riseCurve.Evaluate(1) * _parameters->_progressPerShot;
}

SpreadSample RecoilModel::Evaluate(float time) {
    const float since = time - _lastShotTime;
    const float target = _baseProgress + ProgressOfShot();
    const Vector2 way = Pattern(target) - _baseOffset;
    const Vector2 direction = way.Length() > 0 ? way / way.Length() : Vector2();
    if (since < _parameters->_riseTime) {
        const float part = since / _parameters->_riseTime;
        _progress = _baseProgress + _parameters->_riseCurve.Evaluate(part) * _parameters->_progressPerShot;
        _offset = _baseOffset + direction * (_step * part);
    } else {
        const float recovery = _parameters->_recoveryTime * _parameters->_recoveryTimeCurve.Evaluate(target);
        const float rest =
            recovery > 0 ? _parameters->_recoveryCurve.Evaluate((since - _parameters->_riseTime) / recovery)
                         : 0;
        _progress = target * rest;
        _offset = (_baseOffset + direction * _step) * rest;
    }
    return {_offset.x, _offset.y, _parameters->_spreadCurve.Evaluate(_progress)};
}

SpreadSample RecoilModel::AddShot(float time) {
    const SpreadSample sample = Evaluate(time);
    _step =
        std::min((Pattern(_progress + ProgressOfShot()) - _offset).Length(), _parameters->_maxPatternStep);
    _baseOffset = _offset;
    _baseProgress = _progress;
    _lastShotTime = time;
    return sample;
}

void RecoilModel::Apply(const ShotSpreadMessage& message) {
    _baseOffset = message.Offset;
    _baseProgress = message.Progress;
    _lastShotTime = message.ShotTime;
    _step = message.Step;
}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
