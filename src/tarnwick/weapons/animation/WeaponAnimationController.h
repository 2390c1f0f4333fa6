#pragma once

#include "engine/animation/Animator.h"
#include "tarnwick/weapons/Controller.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponSoundController;
}

namespace Vornhelm::Tarnwick::Inventory::Animation {

class WeaponAnimationEventController;

/// Moves a weapon's parts and the hands that hold it along with what the character does. It decides nothing:
/// it plays the clip that belongs to the character's state, at the same place.
class WeaponAnimationController : public Controller {
    REFLECTED(WeaponAnimationController, Controller)

  public:
    void Setup(const WeaponAssets& assets) override;
    void SetBipedMap(const Ref<Player::BipedMap>& map) override;
    void Take() override;
    void OnReturnToPool() override;

    /// The character's state by its hash, how far it is (in parts of its length), and whether he can be seen.
    /// A forced update shows the pose at once.
    void Play(int32_t sourceStateNameHash, float normalizedTime, bool isVisible, float deltaTime,
              bool forceUpdate);
    /// While it is off, Play does nothing; but the weapon of who is out of sight is heard.
    void SetEnabled(bool isEnabled);
    const Ref<WeaponAnimationEventController>& EventController() const { return _eventController; }

    /// How far the last shot has thrown the arms back, for the character's animator. Times are the weapon's.
    void RegisterShot(float time);
    float GetRecoilValue(float time) const;

  private:
    void NameParts() const;
    const WeaponAnimationClip* FindClip(int32_t sourceState) const;
    void BindHandAnimators();
    float GetRecoilProgress(float time) const;

    AssetRef<WeaponAnimationParameters> _parameters;
    Ref<Animator> _animator;
    Ref<Animator> _rightHandAnimator, _leftHandAnimator;  // empty where the clips move no fingers
    bool _isPlaying = true;                               // a new weapon is shown
    float _shotTime = 0;
    float _progressAtShot = 0;  // how far the shot before had come by then
    Ref<WeaponAnimationEventController> _eventController;
};

/// Shows and hides parts of the weapon during its clips, and makes their sounds.
class WeaponAnimationEventController : public Controller {
    REFLECTED(WeaponAnimationEventController, Controller)

  public:
    void Setup(const WeaponAssets& assets) override;
    /// How far the clip is, in parts of its length, and the seconds since the call before.
    void Process(const WeaponAnimationClip& clip, float normalizedTime, float deltaTime);
    void PlaySoundEvent(WeaponEventType event);

  private:
    /// Those of the clip up to this place. A step is what its own length makes of the time since the last
    /// call.
    void PlaySounds(const WeaponAnimationClip& clip, float place, float step);

    AssetRef<WeaponAnimationParameters> _parameters;
    Ref<WeaponSoundController> _sounds;
    const WeaponAnimationClip* _lastClip = nullptr;
    float _lastPlace = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
