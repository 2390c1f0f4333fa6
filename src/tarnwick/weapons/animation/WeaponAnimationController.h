#pragma once

#include "engine/animation/Animator.h"
#include "tarnwick/weapons/Controller.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponSoundController;
}

namespace Vornhelm::Tarnwick::Inventory::Animation {

class WeaponAnimationEventController;

/// Moves a weapon's parts and the hands that hold it in step with the character's animation: it plays the
/// clip that belongs to the character's state, at the same position.
class WeaponAnimationController : public Controller {
    REFLECTED(WeaponAnimationController, Controller)

  public:
    void Setup(const WeaponAssets& assets) override;
    void SetBipedMap(const Ref<Player::BipedMap>& map) override;
    void Take() override;
    void OnReturnToPool() override;

    /// Takes the hash of the character's state, the position in it (0 to 1), and whether the character is
    /// visible. A forced update applies the pose at once.
    void Play(int32_t sourceStateNameHash, float normalizedTime, bool isVisible, float deltaTime,
              bool forceUpdate);
    /// While disabled, Play does nothing, except for characters out of sight: their weapons can still be
    /// heard.
    void SetEnabled(bool isEnabled);
    const Ref<WeaponAnimationEventController>& EventController() const { return _eventController; }

    /// Starts the arms' recoil. For the times, see WeaponController::SnapshotTime.
    void RegisterShot(float time);
    /// Returns how far the last shot has pushed the arms back, for the character's animator.
    float GetRecoilValue(float time) const;

  private:
    void NameParts() const;
    const WeaponAnimationClip* FindClip(int32_t sourceState) const;
    void BindHandAnimators();
    float GetRecoilProgress(float time) const;

    AssetRef<WeaponAnimationParameters> _parameters;
    Ref<Animator> _animator;
    Ref<Animator> _rightHandAnimator, _leftHandAnimator;  // null if the clips do not move the fingers
    bool _isPlaying = true;                               // new weapons are visible
    float _shotTime = 0;
    float _progressAtShot = 0;  // how far the previous shot's recoil had come by then
    Ref<WeaponAnimationEventController> _eventController;
};

/// Shows and hides parts of the weapon during its clips, and plays the clips' sounds.
class WeaponAnimationEventController : public Controller {
    REFLECTED(WeaponAnimationEventController, Controller)

  public:
    void Setup(const WeaponAssets& assets) override;
    /// Takes the position in the clip, from 0 to 1, and the seconds since the last call.
    void Process(const WeaponAnimationClip& clip, float normalizedTime, float deltaTime);
    void PlaySoundEvent(WeaponEventType event);

  private:
    /// Plays the sounds up to `position`. `step` is how far the clip should have moved since the last call.
    void PlaySounds(const WeaponAnimationClip& clip, float position, float step);

    AssetRef<WeaponAnimationParameters> _parameters;
    Ref<WeaponSoundController> _sounds;
    const WeaponAnimationClip* _lastClip = nullptr;
    float _lastPosition = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
