#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/ColorGrading.h"
#include "engine/drawing/CommandList.h"
#include "engine/math/Plane.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Implemented by components on a camera's object that prepare something for its picture.
class CameraListener {
  public:
    virtual ~CameraListener() = default;
    virtual void BeforeCameraDraws() = 0;
};

/// Shows the scene from its object's place, looking along z.
///
/// Viewport points run from (0, 0) at the lower left to (1, 1) at the upper right; z is the distance in
/// metres from the camera's plane, negative behind it.
class Camera : public Component {
    REFLECTED(Camera, Component)

  public:
    /// The first active camera that is marked as main; empty when there is none.
    static Ref<Camera> Main();
    bool IsMain() const { return _isMain; }
    void SetMain(bool isMain) { _isMain = isMain; }

    // --- What it sees ---

    /// Vertical, in degrees.
    float FieldOfView() const { return _fieldOfView; }
    void SetFieldOfView(float degrees) { _fieldOfView = degrees; }
    float NearestDistance() const { return _nearest; }
    float FarthestDistance() const { return _farthest; }
    /// Width by height, of its target or else of the screen, unless it was set. None follows them again.
    float Aspect() const;
    void SetAspect(std::optional<float> aspect) { _aspect = aspect; }
    Layers::Mask LayerMask() const;

    // --- Between the world and the picture ---

    Vector3 WorldToViewport(const Vector3& point) const;
    /// The same in pixels of the screen.
    Vector3 WorldToScreen(const Vector3& point) const;
    Vector3 ViewportToWorld(const Vector3& point) const;
    /// Starts at the nearest distance that the camera sees; its direction has length 1.
    Ray ViewportPointToRay(Vector2 point) const;
    ViewPlanes GetViewPlanes() const { return ViewPlanesOf(ToView().WorldToClip()); }

    // --- Drawing ---

    /// Cameras with a higher order draw later.
    int Order() const { return _order; }
    /// Whether it fills the picture with the sky. If not, it draws over that of the cameras before it.
    bool DrawsSky() const { return _drawsSky; }

    /// Draws into a texture instead of the screen; null is the screen.
    void SetTarget(std::shared_ptr<const RenderTarget> target) { _target = std::move(target); }
    const std::shared_ptr<const RenderTarget>& Target() const { return _target; }
    /// Draws once, at once, also while it is disabled. Does nothing without a graphics device.
    void DrawNow();

    /// They live until they are removed, or the camera ends.
    void AddCommands(std::shared_ptr<CommandList> commands) { _commands.push_back(std::move(commands)); }
    void RemoveCommands(const std::shared_ptr<CommandList>& commands) { std::erase(_commands, commands); }
    const std::vector<std::shared_ptr<CommandList>>& Commands() const { return _commands; }

    /// The view of this moment, without commands.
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
    std::vector<int> _onlyLayers;     // when empty, it shows all layers
    std::vector<int> _withoutLayers;  // but for these

    std::optional<float> _aspect;
    std::shared_ptr<const RenderTarget> _target;
    std::vector<std::shared_ptr<CommandList>> _commands;
};

}  // namespace Engine
