#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/ColorGrading.h"
#include "engine/drawing/CommandList.h"
#include "engine/math/Plane.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Implemented by components on a camera's object that prepare something before the camera draws.
class CameraListener {
  public:
    virtual ~CameraListener() = default;
    virtual void BeforeCameraDraws() = 0;
};

/// Shows the scene from the position of its object, looking along z.
///
/// Viewport points go from (0, 0) at the lower left to (1, 1) at the upper right; z is the distance in metres
/// from the camera's plane, negative behind it.
class Camera : public Component {
    REFLECTED(Camera, Component)

  public:
    /// Returns the first active camera that is marked as main, or an empty reference.
    static Ref<Camera> Main();
    bool IsMain() const { return _isMain; }
    void SetMain(bool isMain) { _isMain = isMain; }

    // --- View ---

    /// Vertical, in degrees.
    float FieldOfView() const { return _fieldOfView; }
    void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
    float NearestDistance() const { return _nearest; }
    float FarthestDistance() const { return _farthest; }
    /// Returns width divided by height: the value that was set, or else that of the target or the screen.
    /// Setting nullopt makes it follow the target or the screen again.
    float Aspect() const;
    void SetAspect(std::optional<float> aspect) { _aspect = aspect; }
    Layers::Mask LayerMask() const;

    // --- Conversion between world and image ---

    Vector3 WorldToViewport(const Vector3& point) const;
    /// Returns the point in screen pixels.
    Vector3 WorldToScreen(const Vector3& point) const;
    Vector3 ViewportToWorld(const Vector3& point) const;
    /// Returns a ray that starts at the camera's nearest distance. Its direction has length 1.
    Ray ViewportPointToRay(Vector2 point) const;
    ViewPlanes GetViewPlanes() const { return ViewPlanesOf(ToView().WorldToClip()); }

    // --- Drawing ---

    /// Cameras with a higher order draw later.
    int Order() const { return _order; }
    /// Whether it draws the sky behind everything else. If not, it draws over the image of the cameras before
    /// it.
    bool DrawsSky() const { return _drawsSky; }

    /// Draws into a texture instead of the screen. Null means the screen.
    void SetTarget(std::shared_ptr<const RenderTarget> target) { _target = std::move(target); }
    const std::shared_ptr<const RenderTarget>& Target() const { return _target; }
    /// Draws once, immediately, even while the camera is disabled. Without a graphics device, only calls the
    /// CameraListeners.
    void DrawNow();

    /// The commands stay until they are removed or the camera is destroyed.
    void AddCommands(std::shared_ptr<CommandList> commands) { _commands.push_back(std::move(commands)); }
    void RemoveCommands(const std::shared_ptr<CommandList>& commands) { std::erase(_commands, commands); }
    const std::vector<std::shared_ptr<CommandList>>& Commands() const { return _commands; }

    /// Returns the current view, without commands.
    SceneView ToView() const;

  protected:
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    float _fieldOfView = 60;
    float _nearest = 0.05f;  // metres
    float _farthest = 500;
    int _order = 0;
    bool _isMain = false;
    bool _drawsSky = true;
    std::vector<int> _onlyLayers;     // if empty, all layers are shown
    std::vector<int> _withoutLayers;  // except these

    std::optional<float> _aspect;
    std::shared_ptr<const RenderTarget> _target;
    std::vector<std::shared_ptr<CommandList>> _commands;
};

}  // namespace Engine
