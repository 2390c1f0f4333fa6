#include "tarnwick/ui/UiUtils.h"

#include "engine/canvas/CanvasSystem.h"
#include "engine/scene/World.h"

namespace Vornhelm::Tarnwick {

Ref<Canvas> UiUtils::FindCanvas(const Ref<Transform>& transform) {
    return transform->GetObject()->FindInAncestors<Canvas>();
}

bool UiUtils::IsReachable(const Component& button) {
    const Vector2 center = RectangleOf(button).ScreenRect().Center();
    const Ref<SceneObject> hit = World::Current().System<CanvasSystem>().ObjectAt(center);
    return hit && hit->GetTransform()->IsChildOf(button.GetTransform());
}

Ref<Transform> TransformUtils::FindChildRecursive(const Ref<Transform>& parent, std::string_view name) {
    if (const Ref<Transform> child = parent->FindChild(name)) return child;
    for (const Ref<Transform>& child : parent->Children()) {
        if (const Ref<Transform> found = FindChildRecursive(child, name)) return found;
    }
    return nullptr;
}

void TransformUtils::SetLayerRecursively(const Ref<SceneObject>& object, int layer) {
    object->SetLayer(layer);
    for (const Ref<Transform>& child : object->GetTransform()->Children()) {
        SetLayerRecursively(child->GetObject(), layer);
    }
}

}  // namespace Vornhelm::Tarnwick
