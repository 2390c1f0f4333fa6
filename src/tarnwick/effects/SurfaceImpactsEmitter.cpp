#include "tarnwick/effects/SurfaceImpactsEmitter.h"

#include <numeric>

#include "engine/math/Random.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/occlusion/OcclusionControl.h"
#include "tarnwick/player/PlayerNames.h"
#include "tarnwick/player/camera/MainCamera.h"
#include "tarnwick/player/hit/HitData.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(BulletImpactParam, _surfaceTypes, _particles, _decals, _size)
FIELDS(KnifeHitImpactParam, _decals, _size)
FIELDS(SurfaceImpactParams, _maxDecalsCount, _effectDetails, _bulletHoleMaterial, _bulletImpactParams,
       _bulletImpactSoundEvent, _knifeHitParams, _knifeImpactSoundEvent)
FIELDS(SurfaceImpactsEmitter)

// In metres from the camera.
static constexpr float BulletSoundDistance = 8;
static constexpr float KnifeSoundDistance = 12;

namespace {

/// The `surface` parameter of the sounds of impacts, assets/Sounds/Effects.yaml.
struct SurfaceSounds {
    int bullet, knife;
};
constexpr SurfaceSounds SoundsOf(SurfaceType surface) {
    using enum SurfaceType;
    switch (surface) {
        case Plaster:
        case Tile:
        case Concrete:
        case Brick:
            return {0, 0};
        case Wood:
        case ThinWood:
            return {2, 2};
        case ThinMetal:
            return {3, 3};
        case MetalGrate:
        case Metal:
        case SolidMetal:
            return {4, 3};
        case Glass:
            return {5, 0};
        case Unknown:
        case Cardboard:
        case Character:
        case Ground:
            break;
    }
    return {1, 0};
}

}  // namespace

// --- Set-up ---

void SurfaceImpactsEmitter::Setup() {
    _parameters = ResourceLoader::Load<SurfaceImpactParams>("Settings/SurfaceImpactParams");
    if (_parameters->_bulletImpactParams.empty()) {
        throw InvalidOperationError(_parameters->Path() + " has no impacts");
    }
    if (const std::string mistake = MapSurfaces(); !mistake.empty()) {
        return Log::Of<SurfaceImpactsEmitter>().Error(mistake + ": no impacts are shown");
    }
    _bulletSounds = SoundRing(_parameters->_bulletImpactSoundEvent, 5);
    _knifeSounds = SoundRing(_parameters->_knifeImpactSoundEvent, 3);
    SurfaceImpactEffects::Setup(_parameters->_effectDetails);
}

std::string SurfaceImpactsEmitter::MapSurfaces() {
    for (const int row : GetKeys()) {
        const BulletImpactParam& impact = _parameters->_bulletImpactParams[size_t(row)];
        if (impact._surfaceTypes.empty() || impact._decals.empty() || !impact._particles) {
            return Format("impact {0} lacks surfaces, decals or particles", row);
        }
        for (const SurfaceType surface : impact._surfaceTypes) {
            if (!_rows.emplace(surface, row).second) return "there are two impacts for " + EnumName(surface);
        }
    }
    for (const SurfaceType surface : EnumValues<SurfaceType>()) {
        const bool isInLevels = surface != SurfaceType::Unknown && surface != SurfaceType::Character;
        if (isInLevels && !_rows.contains(surface)) {
            return Format("{0} has no impact for {1}", _parameters->Path(), surface);
        }
    }
    return _parameters->_knifeHitParams._decals.empty() ? "knives leave no marks" : "";
}

std::vector<int> SurfaceImpactsEmitter::GetKeys() const {
    std::vector<int> rows(_parameters->_bulletImpactParams.size());
    std::iota(rows.begin(), rows.end(), 0);
    return rows;
}

Ref<ParticleSystem> SurfaceImpactsEmitter::GetTemplate(const int& row) const {
    return _parameters->_bulletImpactParams[size_t(row)]._particles;
}

void SurfaceImpactsEmitter::Resize(int count) {
    SurfaceImpactEffects::Resize(count);
    if (count == 0) return;
    SimpleDecalsDrawer::Decals decals;
    const auto add = [&](const std::vector<AssetRef<Sprite>>& more) {
        _firstDecals.push_back(int(decals.size()));
        decals.insert(decals.end(), more.begin(), more.end());
    };
    for (const BulletImpactParam& impact : _parameters->_bulletImpactParams) add(impact._decals);
    add(_parameters->_knifeHitParams._decals);
    _decals = SimpleDecalsDrawer::Create(_parameters->_bulletHoleMaterial, std::move(decals),
                                         _parameters->_maxDecalsCount);
}

void SurfaceImpactsEmitter::Clear() {
    SurfaceImpactEffects::Clear();
    _firstDecals.clear();
    if (_decals) Destroy(_decals->GetObject());
    _decals = nullptr;
}

void SurfaceImpactsEmitter::WhenDestroyed() {
    SurfaceImpactEffects::WhenDestroyed();
    _bulletSounds.Release();
    _knifeSounds.Release();
}

// --- Hits ---

void SurfaceImpactsEmitter::Emit(Inventory::WeaponId weapon, const SurfaceHits& hits,
                                 Player::ViewMode viewMode) {
    if (!_decals) return;
    const bool isKnife = Inventory::WeaponIdExtension::IsKnife(weapon);
    const bool isFps = viewMode == Player::ViewMode::FPS;
    const auto occlusion = Occlusion::Dynamic::OcclusionControl::Instance();
    for (size_t i = 0; i < hits.size(); i++) {
        const auto& hit = hits[i];
        const auto row = _rows.find(hit.Surface);
        if (row == _rows.end()) continue;  // other clients can send anything
        // Players see where their own bullet goes in, not where it comes out.
        const bool isVisible = isFps ? i == 0 : occlusion->IsInLineOfSight(hit.Point);
        if (isVisible && (isFps || occlusion->IsInViewport(hit.Point))) {
            SurfaceImpactEffects::Emit(row->second, hit.Point, hit.Normal, isFps);
        }
        if (isFps || isVisible) DrawDecal(isKnife, row->second, hit);
        if (isVisible) PlaySound(isKnife, hit);
    }
}

void SurfaceImpactsEmitter::ClearDecals() {
    if (_decals) _decals->Clear();
}

void SurfaceImpactsEmitter::DrawDecal(bool isKnife, int row, const Player::Hit::SurfaceHit& hit) {
    const KnifeHitImpactParam& knife = _parameters->_knifeHitParams;
    const BulletImpactParam& bullet = _parameters->_bulletImpactParams[size_t(row)];
    const auto& decals = isKnife ? knife._decals : bullet._decals;
    const int first = isKnife ? _firstDecals.back() : _firstDecals[size_t(row)];
    _decals->DrawDecal(hit.Point, hit.Normal, isKnife ? knife._size : bullet._size,
                       first + Random::Shared().Int(0, int(decals.size())));
}

void SurfaceImpactsEmitter::PlaySound(bool isKnife, const Player::Hit::SurfaceHit& hit) {
    const Vector3 camera = MainCamera::Instance()->CachedTransform()->Position();
    if ((hit.Point - camera).Length() > (isKnife ? KnifeSoundDistance : BulletSoundDistance)) return;
    const SoundInstanceRef& sound = (isKnife ? _knifeSounds : _bulletSounds).Next();
    const SurfaceSounds surface = SoundsOf(hit.Surface);
    sound->SetParameter(Player::SoundParameters::Surface, float(isKnife ? surface.knife : surface.bullet));
    sound->SetPosition(hit.Point);
    sound->Start();
}

}  // namespace Vornhelm::Tarnwick::Effects
