#pragma once

#include "engine/math/Bounds.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

class IOcclusionReceiver;

enum class OcclusionState { None = 0, Invisible = 1, Visible = 2 };
ENUM_NAMES(OcclusionState, None, Invisible, Visible)

/// A moving object that is neither drawn nor animated while the camera cannot see it. Players, ragdolls and
/// dropped weapons each have a derived class, which provides the object's bounds and test points.
///
/// Objects come from pools: ResetState is called once, then Initialize and OnReturnToPool for each life.
class ObjectOccludee : public Component {
    REFLECTED(ObjectOccludee, Component)

  public:
    // --- Set-up ---

    /// Finds the receivers on its object. Overrides then register with OcclusionControl.
    virtual void ResetState();
    /// If `isTested`, tests at once whether the object is visible, and notifies its receivers. Otherwise the
    /// object counts as visible, and nobody is notified.
    virtual void Initialize(bool isTested);
    virtual void OnReturnToPool();

    // --- Provided by derived classes ---

    virtual Engine::Bounds GetBounds() const = 0;
    /// An object in view is visible unless Occluders hide all of these points. Without points, it never is.
    virtual std::vector<Vector3> GetTestPoints(const Vector3& cameraPosition) const = 0;

    /// Only for tested objects: called when the object comes into sight, and twice a second while it is
    /// visible, so that it can choose its level of detail. `distance` is in metres, and scaled to a field of
    /// view of 60 degrees: zooming in makes it smaller.
    virtual void OnSeenFrom(float distance) {}

    // --- Visibility ---

    OcclusionState State() const { return _state; }
    bool IsVisible() const { return _state == OcclusionState::Visible; }
    /// Sets the visibility without a test. Notifies the object's receivers of a change, but not the listeners
    /// of OcclusionControl.
    void SetVisible(bool isVisible);
    /// Whether the object's visibility is tested in each frame.
    bool IsTested() const { return _isTested; }
    void SetTested(bool isTested) { _isTested = isTested; }

  private:
    std::vector<Ref<IOcclusionReceiver>> _receivers;
    OcclusionState _state = OcclusionState::None;
    bool _isTested = false;
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
