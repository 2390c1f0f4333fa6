#pragma once

#include "tarnwick/core/Singleton.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Effects {

class MuzzleFlashEmitter : public LazySingleton<MuzzleFlashEmitter> {
    REFLECTED(MuzzleFlashEmitter, LazySingleton<MuzzleFlashEmitter>)

  public:
    /// Once for each level.
    void Setup();
    /// `isFps` for the gun in the hands of whoever is looked at the world with.
    void Emit(MuzzleFlashType type, const Vector3& position, const Vector3& direction, bool isFps);
};

}  // namespace Vornhelm::Tarnwick::Effects
