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

/// The bomb that lies where it was planted: it counts down, beeps and blinks. What becomes of it,
/// `BombManager` says. There is one, hidden between its rounds.
class PlantedBombController : public Component {
    REFLECTED(PlantedBombController, Component)

  public:
    void Initialize(const AssetRef<BombParameters>& parameters,
                    const AssetRef<BombSoundParameters>& soundParameters,
                    const AssetRef<BombExtendedParameters>& extendedParameters);

    /// On the ground at that point, turned to where the planter looks. The time is the room's, in seconds;
    /// `onBeep` is called with each beep. InvalidOperationError while a bomb lies here.
    void Plant(const Vector3& position, float yRotation, double time, Action<> onBeep);
    /// Who comes later is neither shown nor told what has happened before.
    void Explode(bool isSeen);
    void Defuse(bool isSeen);
    /// Takes it away, for the next round.
    void ResetBomb();

    bool IsPlanted() const { return _isPlanted; }
    double PlantTime() const { return _plantTime; }
    Ref<Transform> BombTransform() const { return GetTransform(); }

  protected:
    void WhenCreated() override;
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    /// A bomb that comes into sight late passes over several steps at once.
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
