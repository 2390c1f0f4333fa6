#pragma once

#include "tarnwick/core/Singleton.h"
#include "tarnwick/player/ViewMode.h"
#include "tarnwick/weapons/WeaponId.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct SurfaceHit;
}

namespace Vornhelm::Tarnwick::Effects {

/// What bullets and knives do to walls: splinters, holes, sounds.
class SurfaceImpactsEmitter : public LazySingleton<SurfaceImpactsEmitter> {
    REFLECTED(SurfaceImpactsEmitter, LazySingleton<SurfaceImpactsEmitter>)

  public:
    using SurfaceHits = std::vector<Player::Hit::SurfaceHit>;

    /// Once for each level.
    void Setup();
    /// The hits of one shot or stroke, from the nearest on, and how its owner is seen here.
    void Emit(Inventory::WeaponId weapon, const SurfaceHits& hits, Player::ViewMode viewMode);
    void ClearDecals();
};

}  // namespace Vornhelm::Tarnwick::Effects
