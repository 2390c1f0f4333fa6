#pragma once

#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::Effects {

/// What is seen where a bullet hits a player.
class CharacterImpactsEmitter : public LazySingleton<CharacterImpactsEmitter> {
    REFLECTED(CharacterImpactsEmitter, LazySingleton<CharacterImpactsEmitter>)

  public:
    /// Once for each level.
    void Setup();
    /// The direction is the bullet's. `isLocal` when the local player is the victim.
    void Emit(const Vector3& position, const Vector3& direction, bool isLocal);
};

}  // namespace Vornhelm::Tarnwick::Effects
