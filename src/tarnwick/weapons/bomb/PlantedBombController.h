#pragma once

#include "engine/audio/AudioSystem.h"
#include "tarnwick/core/Engine.h"

namespace Engine {
class ParticleSystem;
}

namespace Vornhelm::Tarnwick::Inventory::Bomb {

class BombExtendedParameters;
class BombIndicator;
class BombParameters;
class BombSoundParameters;

/// The bomb where it was planted: it counts down, beeps and blinks. `BombManager` decides how it ends.
/// There is one object for all rounds, hidden in between.
class PlantedBombController : public Component {
    REFLECTED(PlantedBombController, Component)

  public:
    void Initialize(const AssetRef<BombParameters>& parameters,
                    const AssetRef<BombSoundParameters>& soundParameters,
                    const AssetRef<BombExtendedParameters>& extendedParameters);

    /// Puts the bomb on the ground at this point, turned to the planter's heading. The time is the room's, in
    /// seconds; `onBeep` is called with each beep. Throws InvalidOperationError if a bomb is already planted.
    void Plant(const Vector3& position, float yRotation, double time, Action<> onBeep);
    /// `isSeen` is false for players who join or rejoin later: they neither see nor hear what happened
    /// before.
    void Explode(bool isSeen);
    void Defuse(bool isSeen);
    /// Removes the bomb, so that it can be planted again.
    void ResetBomb();

    bool IsPlanted() const { return _isPlanted; }
    double PlantTime() const { return _plantTime; }
    Ref<Transform> BombTransform() const { return GetTransform(); }

  protected:
    void WhenCreated() override;
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    /// May skip several steps at once for players who join late.
    float GetBeepInterval(float remaining);
    void Beep(float interval);
    void SetBeepElement(int element);
    void StopBeep();
    void End();

    AssetRef<BombParameters> _parameters;
    AssetRef<BombExtendedParameters> _extendedParameters;
    Ref<ParticleSystem> _explosionParticles;
    Ref<BombIndicator> _indicator;
    SoundInstanceRef _beepSound, _detonatedSound, _defusedSound;

    bool _isPlanted = false;
    double _plantTime = 0;
    float _beepCountdown = 0;
    size_t _beepStep = 0;
    int _beepElement = 0;
    Action<> _beepHandler;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
