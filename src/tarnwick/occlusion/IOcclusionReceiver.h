#pragma once

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

/// A component on a moving object (a player, a ragdoll, a dropped weapon) that hears when the camera
/// begins to see the object and when it stops. The object's ObjectOccludee tells it. What is not
/// overridden does nothing.
class IOcclusionReceiver {
  public:
    virtual ~IOcclusionReceiver() = default;
    virtual void OnOcclusionBecameVisible() {}
    /// After all receivers have had the call above.
    virtual void OnOcclusionPostBecameVisible() {}
    virtual void OnOcclusionBecameInvisible() {}
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
