#pragma once

#include "engine/drawing/LensFlare.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// The blinking light of a bomb that nobody carries. Needs a lens flare on the same object.
class BombIndicator : public Component {
    REFLECTED(BombIndicator, Component)

  public:
    /// The light is off until Play is called.
    void Initialize();
    /// Sets the flare that the next call of Play shows.
    void SetFlare(const AssetRef<Engine::Flare>& flare) { _flare = flare; }
    /// A blink starts bright and fades over the interval, in seconds. The brightness applies at a distance of
    /// one metre. If it loops, the light blinks until Stop is called.
    void Play(float interval, float brightness, bool loops);
    void Stop();

  protected:
    void WhenCreated() override { Initialize(); }
    void WhenDisabled() override;
    void EachFrame() override;

  private:
    void ApplyBrightness();

    AssetRef<Engine::Flare> _flare;
    Ref<LensFlare> _lensFlare;
    float _brightness = 0, _interval = 0, _timeLeft = 0;
    bool _loops = false;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
