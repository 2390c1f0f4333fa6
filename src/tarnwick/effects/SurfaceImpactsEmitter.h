#pragma once

#include "engine/drawing/Material.h"
#include "tarnwick/effects/SimpleDecalsDrawer.h"
#include "tarnwick/effects/SimpleEffectsEmitter.h"
#include "tarnwick/effects/SoundRing.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/level/SurfaceType.h"
#include "tarnwick/player/ViewMode.h"

namespace Vornhelm::Tarnwick::Player::Hit {
struct SurfaceHit;
}

namespace Vornhelm::Tarnwick::Effects {

using Player::Hit::SurfaceType;

/// The effects of bullets on some surfaces.
struct BulletImpactParam {
    RECORD(BulletImpactParam)
    std::vector<SurfaceType> _surfaceTypes;
    Ref<ParticleSystem> _particles;
    std::vector<AssetRef<Sprite>> _decals;
    Vector2 _size;  // of a decal, in metres
};

/// The marks of knives, which are the same on all surfaces.
struct KnifeHitImpactParam {
    RECORD(KnifeHitImpactParam)
    std::vector<AssetRef<Sprite>> _decals;
    Vector2 _size;
};

/// assets/Settings/SurfaceImpactParams.yaml
class SurfaceImpactParams : public Asset {
    REFLECTED(SurfaceImpactParams, Asset)

  public:
    int _maxDecalsCount = 0;
    EffectDetails _effectDetails;
    AssetRef<Material> _bulletHoleMaterial;
    std::vector<BulletImpactParam> _bulletImpactParams;
    std::string _bulletImpactSoundEvent;
    KnifeHitImpactParam _knifeHitParams;
    std::string _knifeImpactSoundEvent;
};

class SurfaceImpactsEmitter;
using SurfaceImpactEffects = SimpleEffectsEmitter<SurfaceImpactsEmitter, int>;

/// The effects of bullets and knives on walls: splinters, holes, sounds.
class SurfaceImpactsEmitter : public SurfaceImpactEffects {
    REFLECTED(SurfaceImpactsEmitter, SurfaceImpactEffects)

  public:
    using SurfaceHits = std::vector<Player::Hit::SurfaceHit>;

    /// Called once per level.
    void Setup();
    /// Shows the hits of one bullet, pellet or stroke; the first one has to be the nearest. `viewMode` is how
    /// this client sees the attacker.
    void Emit(Inventory::WeaponId weapon, const SurfaceHits& hits, Player::ViewMode viewMode);
    void ClearDecals();

  protected:
    std::vector<int> GetKeys() const override;
    Ref<ParticleSystem> GetTemplate(const int& row) const override;
    void Resize(int count) override;
    void Clear() override;
    void WhenDestroyed() override;

  private:
    /// Returns what is wrong with the parameters, or an empty text if they are complete.
    std::string MapSurfaces();
    void DrawDecal(bool isKnife, int row, const Player::Hit::SurfaceHit& hit);
    void PlaySound(bool isKnife, const Player::Hit::SurfaceHit& hit);

    AssetRef<SurfaceImpactParams> _parameters;
    std::map<SurfaceType, int> _rows;  // in the parameters
    std::vector<int> _firstDecals;     // of each row, then of knives
    Ref<SimpleDecalsDrawer> _decals;   // null while effects are disabled
    SoundRing _bulletSounds, _knifeSounds;
};

}  // namespace Vornhelm::Tarnwick::Effects
