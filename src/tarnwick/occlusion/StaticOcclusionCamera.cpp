#include "tarnwick/occlusion/StaticOcclusionCamera.h"

namespace Vornhelm::Tarnwick::Occlusion::Static {

FIELDS(StaticOcclusionCamera)

void StaticOcclusionCamera::WhenCreated() {
    const auto add = [this](const auto& owner) {
        owner->Initialize();
        for (const Ref<MeshRenderer>& renderer : owner->MeshRenderers()) _visibleRenderers.Add(renderer);
    };
    for (const auto& portal : SceneObject::FindAllAnywhere<StaticOcclusionPortal>()) add(portal);
    _areas = SceneObject::FindAllAnywhere<StaticOcclusionArea>();
    for (const auto& area : _areas) add(area);
    if (_areas.empty()) SetEnabled(false);
}

void StaticOcclusionCamera::EachFrame() {
    const auto area = _currentArea.owner;
    const auto portal = _currentPortal.owner;
    const Vector3 point = GetTransform()->Position();
    UpdateArea(point);
    UpdatePortal(point);
    if (_currentArea.owner != area || _currentPortal.owner != portal) ApplyVisibility();
}

template <class T>
bool StaticOcclusionCamera::Place<T>::Enter(const Ref<T>& candidate, const Vector3& point) {
    const std::optional<size_t> found = candidate->FindBox(point);
    if (found) *this = {candidate, *found};
    return found.has_value();
}

template <class T>
bool StaticOcclusionCamera::Place<T>::StillContains(const Vector3& point) {
    return owner && (owner->IsInBox(point, box) || Enter(owner, point));
}

void StaticOcclusionCamera::UpdateArea(const Vector3& point) {
    if (_currentArea.StillContains(point)) return;
    const auto enter = [&](const auto& area) { return _currentArea.Enter(area, point); };
    // Try the portal's areas first: most ways out lead through it.
    if (_currentArea.owner && _currentPortal.owner &&
        std::ranges::any_of(_currentPortal.owner->Areas(), enter))
        return;
    _currentArea = {};
    std::ranges::any_of(_areas, enter);
}

void StaticOcclusionCamera::UpdatePortal(const Vector3& point) {
    if (_currentPortal.StillContains(point)) return;
    _currentPortal = {};
    if (!_currentArea.owner) return;
    std::ranges::any_of(_currentArea.owner->Portals(),
                        [&](const auto& portal) { return _currentPortal.Enter(portal, point); });
}

void StaticOcclusionCamera::ApplyVisibility() {
    for (const Ref<MeshRenderer>& renderer : _visibleRenderers) renderer->SetEnabled(false);
    _visibleRenderers.Clear();
    const auto show = [this](const auto& owner) {
        if (!owner) return;
        for (const Ref<MeshRenderer>& renderer : owner->MeshRenderers()) _visibleRenderers.Add(renderer);
    };
    show(_currentArea.owner);
    show(_currentPortal.owner);
    for (const Ref<MeshRenderer>& renderer : _visibleRenderers) renderer->SetEnabled(true);
}

}  // namespace Vornhelm::Tarnwick::Occlusion::Static
