#pragma once

#include "engine/audio/AudioSystem.h"
#include "tarnwick/level/AmbientSoundZone.h"
#include "tarnwick/player/Controller.h"
#include "tarnwick/player/FootstepListener.h"
#include "tarnwick/player/hit/PlayerHitHandler.h"
#include "tarnwick/player/movement/MovementEventsListener.h"

namespace Vornhelm::Tarnwick::Player::Sound {

/// Paths of sound events.
struct FootstepSound {
    RECORD(FootstepSound)
    std::string _stepEvent, _jumpEvent, _landEvent;
};
struct HitSound {
    RECORD(HitSound)
    std::string _bodyEvent, _headshotEvent;
};

/// One instance of each sound. Each step restarts it instead of creating a new one.
struct FootstepSoundInstance {
    explicit FootstepSoundInstance(const FootstepSound& sound);
    void Release() const;

    SoundInstanceRef Step, Jump, Land;
};
struct HitSoundInstance {
    explicit HitSoundInstance(const HitSound& sound);
    void Release() const;

    SoundInstanceRef Body, Headshot;
};

/// The sounds of a player: steps, jumps and landings, hits on the player, and the death. They come from where
/// the player is, but those of the player whose view is shown have no direction.
class PlayerSoundController : public Controller,
                              public FootstepListener,
                              public Movement::MovementEventsListener,
                              public Hit::PlayerHitHandler {
    REFLECTED(PlayerSoundController, Controller)

  public:
    void OnReset() override;
    void SetViewMode(Player::ViewMode viewMode) override;
    void OnFrame() override;

    void OnFootstepA() override;
    void OnFootstepB() override;
    void OnJumped() override;
    void OnLanded(float fallTime) override;
    void OnPlayerHit(const Hit::HitRecord& record) override;

  protected:
    void WhenDestroyed() override;

  private:
    const FootstepSoundInstance& Footsteps() const;
    void PlayStep();
    void Play(const SoundInstanceRef& sound) const;
    void PlayHitOnOther(const Hit::HitRecord& record, const Vector3& point) const;

    /// Seconds between checks of the ground below the player, and how many metres they reach down from 1 m
    /// above the feet.
    float _surfaceTypeFpsTrackInterval = 0.1f;
    float _surfaceTypeTpsTrackInterval = 0.25f;
    float _surfaceTypeRaycastDistance = 2;

    FootstepSound _fpsCtFootstepSound, _fpsTrFootstepSound;  // in first person, by team
    FootstepSound _tpsFootstepSound;                         // in third person
    HitSound _fpsBulletHitSound;                             // for all weapons
    HitSound _tpsBulletHitSound, _tpsKnifeHitSound;
    std::string _tpsDeathSound;

    std::optional<FootstepSoundInstance> _fpsCtFootsteps, _fpsTrFootsteps, _tpsFootsteps;
    std::optional<HitSoundInstance> _fpsBulletHit, _tpsBulletHit, _tpsKnifeHit;
    SoundInstanceRef _tpsDeath;
    // Selects the level's ambient sound for the player's position.
    Ref<Tarnwick::Sound::AmbientSoundTrigger> _ambientTrigger;
    int _surface = 0;  // see SurfaceSoundTable
    double _surfaceTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Player::Sound
