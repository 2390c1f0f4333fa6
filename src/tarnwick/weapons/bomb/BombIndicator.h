#pragma once

#include "engine/drawing/LensFlare.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// The blinking light of a bomb that nobody carries. It stands beside a lens flare.
class BombIndicator : public Component {
    REFLECTED(BombIndicator, Component)

  public:
    /// Dark until it is played.
    void Initialize();
    /// How the next blinks look.
    void SetFlare(const AssetRef<Engine::Flare>& flare) { _flare = flare; }
    /// A blink begins bright and fades over the interval, in seconds. The brightness is that at a distance of
    /// a metre. One that loops goes on until Stop.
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
