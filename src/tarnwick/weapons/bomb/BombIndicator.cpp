#include "tarnwick/weapons/bomb/BombIndicator.h"

#include "engine/scene/Clock.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/player/camera/MainCamera.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombIndicator)

void BombIndicator::Initialize() {
    if (_lensFlare) return;
    _lensFlare = ComponentExtensions::GetRequiredComponent<LensFlare>(GetObject());
    Stop();
}

void BombIndicator::Play(float interval, float brightness, bool loops) {
    _interval = _timeLeft = interval;
    _brightness = brightness;
    _loops = loops;
    if (_lensFlare->GetFlare() != _flare) _lensFlare->SetFlare(_flare);
    SetEnabled(true);
    _lensFlare->SetEnabled(true);
    ApplyBrightness();
}

void BombIndicator::Stop() {
    SetEnabled(false);
    _lensFlare->SetEnabled(false);
}
void BombIndicator::WhenDisabled() {
    if (_lensFlare) _lensFlare->SetEnabled(false);
}

void BombIndicator::ApplyBrightness() {
    const Vector3 eye = MainCamera::Instance()->CachedTransform()->Position();
    const float distance = std::max(Vector3::Distance(GetTransform()->Position(), eye), 0.1f);
    _lensFlare->SetBrightness(_timeLeft / _interval * _brightness / distance);
}

void BombIndicator::EachFrame() {
    if (_interval <= 0) return;
    ApplyBrightness();
    _timeLeft -= Clock::FrameTime();
    if (_timeLeft > 0) return;
    if (_loops)
        _timeLeft = _interval;
    else
        Stop();
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
