#pragma once

#include "engine/math/Bounds.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

class IOcclusionReceiver;

enum class OcclusionState { None = 0, Invisible = 1, Visible = 2 };
ENUM_NAMES(OcclusionState, None, Invisible, Visible)

/// A moving object that is neither drawn nor animated while the camera cannot see it. Players, ragdolls and
/// dropped weapons each have a class of their own, which says where such an object is.
///
/// Objects come from pools: ResetState once, then Initialize and OnReturnToPool for each life.
class ObjectOccludee : public Component {
    REFLECTED(ObjectOccludee, Component)

  public:
    // --- Set-up ---

    /// Finds the receivers on its object. Overrides then register with OcclusionControl.
    virtual void ResetState();
    /// A tested one is looked for at once, and its receivers hear what came out. Any other counts as seen,
    /// and nobody hears of it.
    virtual void Initialize(bool isTested);
    virtual void OnReturnToPool();

    // --- Where it is, asked in each frame ---

    virtual Engine::Bounds GetBounds() const = 0;
    /// It is seen when one of these points is. Without any it never is.
    virtual std::vector<Vector3> GetTestPoints(const Vector3& cameraPosition) const = 0;

    /// How large it looks, as the distance in metres at which a camera of 60 degrees sees it that large. Told
    /// when it comes into sight, and twice a second from then on: so it can choose its level of detail.
    virtual void OnSeenFrom(float distance) {}

    // --- Whether it is seen ---

    OcclusionState State() const { return _state; }
    bool IsVisible() const { return _state == OcclusionState::Visible; }
    /// Decides without looking. Its receivers hear of a change, the listeners of OcclusionControl do not.
    void SetVisible(bool isVisible);
    /// Only tested ones are looked for in each frame.
    bool IsTested() const { return _isTested; }
    void SetTested(bool isTested) { _isTested = isTested; }

  private:
    std::vector<Ref<IOcclusionReceiver>> _receivers;
    OcclusionState _state = OcclusionState::None;
    bool _isTested = false;
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
