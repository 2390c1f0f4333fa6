#include "engine/drawing/LensFlare.h"

#include <cmath>

#include "engine/drawing/Billboards.h"
#include "engine/drawing/DrawingSystem.h"
#include "engine/scene/World.h"

namespace Engine {

FIELDS(Flare, _texture, _color, _size)
FIELDS(LensFlare, _flare, _brightness)

Bounds LensFlare::GetBounds() const {
    return {GetTransform()->Position(), {0.1f, 0.1f, 0.1f}};
}

void LensFlare::Collect(std::vector<DrawItem>& items, const Material* material) {
    if (!_flare || _brightness <= 0) return;
    if (!_look) {
        _look = MakeAsset<Material>(Billboards::SoftSpot(), Shading::Unlit, Blending::Additive);
        _mesh = MakeAsset<Mesh>();
    }
    if (_flare->GetTexture()) _look->SetMainTexture(_flare->GetTexture());

    const SceneView& view = GetWorld().System<DrawingSystem>().MainView();
    const Vector3 at = GetTransform()->Position();
    const float distance = Vector3::Dot(at - view.position, view.rotation * Vector3::Forward);
    const float reach = distance * std::tan(view.fieldOfView / 2 * DegreesToRadians) * _flare->Size() *
                        std::sqrt(_brightness);
    const Color& colour = _flare->GetColor();
    Billboards billboards;
    billboards.Add(at, view.rotation * Vector3{reach, 0, 0}, view.rotation * Vector3{0, reach, 0},
                   colour.WithAlpha(colour.a * std::min(1.0f, _brightness)));
    billboards.WriteTo(*_mesh);

    DrawItem item;
    item.mesh = _mesh.Get();
    item.material = material ? material : _look.Get();
    item.bounds = _mesh->GetBounds();
    item.layer = GetObject()->Layer();
    item.castsShadow = false;
    // Slightly closer to the viewer than the lamp, so that the lamp's own housing does not hide it.
    item.source = Vector3::MoveTowards(at, view.position, 0.1f);
    item.id = Ref<const Renderer>(this).Id().Value() * 31;
    items.push_back(item);
}

}  // namespace Engine
