#pragma once

#include "tarnwick/weapons/WeaponSoundController.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// A gun's shots, falling shells and sight. A burst is one sound: it goes on until StopShot.
class GunSoundController : public WeaponSoundController {
    REFLECTED(GunSoundController, WeaponSoundController)

  public:
    void Setup(const WeaponAssets& assets) override;
    void SetViewMode(Player::ViewMode viewMode) override;
    void OnReturnToPool() override;

    /// Also for each further shot of a burst. With few rounds left the magazine rings.
    void PlayShot(bool isAmmunitionLow);
    void StopShot();
    /// The sight goes to the eye, and back. Repeated calls sound once.
    void PlaySightIn() { PlaySight(true); }
    void PlaySightOut() { PlaySight(false); }

  protected:
    void WhenDestroyed() override;

  private:
    /// Two sounds in turn, so that a new burst does not cut the tail of the last one.
    class ShotEventPool {
      public:
        /// The shots of a burst follow each other after so many seconds.
        void Create(const std::string& path, float interval);
        void Release();
        void Start();
        void Stop();
        void MoveTo(const Vector3& position);
        void SetLowAmmo(bool isLow);
        bool IsPlaying() const { return _isPlaying; }

      private:
        std::array<SoundInstanceRef, 2> _sounds;
        int _current = 0;
        bool _isPlaying = false;
        bool _isAmmunitionLow = false;
    };
    void PlaySight(bool isUp);

    ShotEventPool _own, _others, _shells;
    SoundInstanceRef _ownSight, _othersSight;
    bool _isSightUp = false;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
