#pragma once

#include "tarnwick/weapons/WeaponSoundController.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// The sounds of a gun's shots, falling shells and sight. A burst is a single sound, which plays until
/// StopShot.
class GunSoundController : public WeaponSoundController {
    REFLECTED(GunSoundController, WeaponSoundController)

  public:
    void Setup(const WeaponAssets& assets) override;
    void SetViewMode(Player::ViewMode viewMode) override;
    void OnReturnToPool() override;

    /// Starts a burst, or continues it. When few rounds are left, the magazine rings in first person.
    void PlayShot(bool isAmmunitionLow);
    void StopShot();
    /// Called when the sight moves to the eye, and back. Repeated calls play the sound only once.
    void PlaySightIn() { PlaySight(true); }
    void PlaySightOut() { PlaySight(false); }

  protected:
    void WhenDestroyed() override;

  private:
    /// Alternates between two sounds, so that a new burst does not cut off the end of the last one.
    class ShotEventPool {
      public:
        /// `interval` is the time between two shots of a burst, in seconds.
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

    ShotEventPool _fpsShots, _tpsShots, _shells;
    SoundInstanceRef _fpsSight, _tpsSight;
    bool _isSightUp = false;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
