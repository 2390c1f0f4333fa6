#include "tarnwick/effects/GroundShadow.h"

#include "engine/drawing/Billboards.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/physics/Physics.h"
#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/GameLayers.h"
#include "tarnwick/core/Singleton.h"
#include "tarnwick/core/SkinnedMeshLodGroup.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(GroundSpot, _bone, _size, _height, _reach, _strength)
FIELDS(GroundShadowParameters, _spots)
FIELDS(GroundShadow, _parameters)

namespace {

constexpr float FarthestGround = 2.5f;  // metres below the hip
constexpr float SteepestGround = 0.3f;  // the lowest y of its normal
constexpr float LiftOffGround = 0.02f;  // metres, to prevent flickering

OrderedSet<GroundShadow*>& Shown() {
    static OrderedSet<GroundShadow*> shown;
    return shown;
}

/// Draws all ground shadows.
class GroundShadowDrawer : public LazySingleton<GroundShadowDrawer> {
    REFLECTED(GroundShadowDrawer, LazySingleton<GroundShadowDrawer>)

  protected:
    void WhenCreated() override {
        // The mesh is rewritten in each frame, and may extend over the whole level.
        _mesh->SetBounds({Vector3::Zero, {500, 500, 500}});
        GetObject()->AddComponent<MeshFilter>()->SetMesh(_mesh);
        const auto renderer = GetObject()->AddComponent<MeshRenderer>();
        renderer->SetMaterial(
            MakeAsset<Material>(Billboards::SoftSpot(), Shading::Unlit, Blending::Multiply));
        renderer->SetCastsShadows(false);
    }
    void EachLateFrame() override {
        Billboards spots;
        for (const GroundShadow* shadow : Shown()) shadow->AddTo(spots);
        spots.WriteTo(*_mesh);
    }

  private:
    AssetRef<Mesh> _mesh = MakeAsset<Mesh>();
};
FIELDS(GroundShadowDrawer)

}  // namespace

void GroundShadow::WhenEnabled() {
    _bones = ComponentExtensions::GetRequiredComponent<Player::BipedMap>(GetObject());
    _model = ComponentExtensions::GetRequiredComponent<SkinnedMeshLodGroup>(GetObject());
    Shown().Add(this);
    GroundShadowDrawer::Instance();
}
void GroundShadow::WhenDisabled() {
    Shown().Remove(this);
}

void GroundShadow::AddTo(Billboards& spots) const {
    if (!_model->CurrentRenderer()->IsEnabled()) return;
    const Vector3 hip = _bones->GetBone(Player::BipedMap::Bone::Hip)->Position();
    const auto ground = Physics::Raycast(hip, Vector3::Down, FarthestGround, Layers::Of(GameLayers::Level));
    if (!ground || ground->normal.y < SteepestGround) return;
    const Vector3& up = ground->normal;
    for (const GroundSpot& spot : _parameters->Spots()) {
        const Ref<Transform> bone = _bones->GetBone(spot._bone);
        const float height = Vector3::Dot(bone->Position() - ground->point, up);
        const float strength = spot._strength * (1 - Clamp01((height - spot._height) / spot._reach));
        if (strength <= 0) continue;
        // The bones of a fallen soldier may point straight up.
        Vector3 along = Vector3::ProjectOnPlane(bone->Forward(), up);
        if (along.Length() < 0.3f) along = Vector3::ProjectOnPlane(bone->Up(), up);
        along = along.Normalized();
        spots.Add(bone->Position() - Vector3::Up * (height / up.y) + up * LiftOffGround,
                  Vector3::Cross(up, along) * (spot._size.x / 2), along * (spot._size.y / 2),
                  {0, 0, 0, strength});
    }
}

}  // namespace Vornhelm::Tarnwick::Effects
