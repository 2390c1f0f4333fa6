#include "engine/drawing/Camera.h"

#include <algorithm>

#include "engine/drawing/DrawingSystem.h"
#include "engine/runtime/Error.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/system/Device.h"

namespace Engine {

FIELDS(ColorGrading, _lookUpTexture, _blendLookUpTexture, _blendAmount)
FIELDS(Camera, _fieldOfView, _nearest, _farthest, _order, _isMain, _drawsSky, _onlyLayers, _withoutLayers)

Ref<Camera> Camera::Main() {
    for (const auto& camera : SceneObject::FindAllAnywhere<Camera>()) {
        if (camera->IsMain() && camera->IsEnabled()) return camera;
    }
    return nullptr;
}

float Camera::Aspect() const {
    if (_aspect) return *_aspect;
    const Screen& screen = Device::Current().screen;
    const int width = _target ? _target->Width() : screen.width,
              height = _target ? _target->Height() : screen.height;
    return static_cast<float>(std::max(1, width)) / static_cast<float>(std::max(1, height));
}

Layers::Mask Camera::LayerMask() const {
    const auto maskOf = [](const std::vector<int>& layers) {
        Layers::Mask mask = 0;
        for (const int layer : layers) {
            if (layer < 0 || layer >= Layers::Count) {
                throw OutOfRangeError("a camera cannot show layer " + std::to_string(layer));
            }
            mask |= Layers::Of(layer);
        }
        return mask;
    };
    return (_onlyLayers.empty() ? Layers::All : maskOf(_onlyLayers)) & ~maskOf(_withoutLayers);
}

// Conversion between world and image

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    const Vector4 clip = ToView().WorldToClip() * Vector4{point.x, point.y, point.z, 1};
    // Points in the camera's own plane have no position in the image.
    const float depth = clip.w == 0 ? 0.00001f : clip.w;
    return {clip.x / depth * 0.5f + 0.5f, clip.y / depth * 0.5f + 0.5f, clip.w};
}

Vector3 Camera::WorldToScreen(const Vector3& point) const {
    const Screen& screen = Device::Current().screen;
    const Vector3 at = WorldToViewport(point);
    return {at.x * static_cast<float>(screen.width), at.y * static_cast<float>(screen.height), at.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const {
    const float height = std::tan(_fieldOfView / 2 * DegreesToRadians) * point.z;
    const Vector3 local{(point.x * 2 - 1) * height * Aspect(), (point.y * 2 - 1) * height, point.z};
    const auto transform = GetTransform();
    return transform->Position() + transform->Rotation() * local;
}

Ray Camera::ViewportPointToRay(Vector2 point) const {
    const Vector3 start = ViewportToWorld({point.x, point.y, _nearest});
    return {start, (ViewportToWorld({point.x, point.y, _nearest + 1}) - start).Normalized()};
}

// Drawing

SceneView Camera::ToView() const {
    const auto transform = GetTransform();
    SceneView view;
    view.position = transform->Position();
    view.rotation = transform->Rotation();
    view.fieldOfView = _fieldOfView;
    view.nearest = _nearest;
    view.farthest = _farthest;
    view.aspect = Aspect();
    view.layers = LayerMask();
    view.drawsSky = _drawsSky;
    if (const auto grading = GetComponent<ColorGrading>(); grading && grading->IsEnabled()) {
        view.grading = grading->Tables();
    }
    return view;
}

void Camera::DrawNow() {
    GetWorld().System<DrawingSystem>().Draw(*this);
}

void Camera::WhenEnabled() {
    GetWorld().System<DrawingSystem>().Add(*this);
}
void Camera::WhenDisabled() {
    GetWorld().System<DrawingSystem>().Remove(*this);
}

}  // namespace Engine
