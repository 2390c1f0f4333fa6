#pragma once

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

/// What a player sounds like: his steps, jumps and landings, hits on him, his death.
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

  private:
    /// How often it looks what ground he walks on, in seconds, and how far down, in metres.
    float _surfaceTypeFpsTrackInterval = 0.1f;
    float _surfaceTypeTpsTrackInterval = 0.25f;
    float _surfaceTypeRaycastDistance = 2;

    FootstepSound _fpsCtFootstepSound, _fpsTrFootstepSound;  // the own steps, by team
    FootstepSound _tpsFootstepSound;                         // those of others
    HitSound _fpsBulletHitSound;                             // knives too
    HitSound _tpsBulletHitSound, _tpsKnifeHitSound;
    std::string _tpsDeathSound;
};

}  // namespace Vornhelm::Tarnwick::Player::Sound
