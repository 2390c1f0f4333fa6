#pragma once

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

/// Implemented by components of a moving object (a player, a ragdoll, a dropped weapon) that need to know
/// whether the camera sees the object. Called by the object's ObjectOccludee. The default
/// implementations do nothing.
class IOcclusionReceiver {
  public:
    virtual ~IOcclusionReceiver() = default;
    virtual void OnOcclusionBecameVisible() {}
    /// Called after all receivers have had the call above.
    virtual void OnOcclusionPostBecameVisible() {}
    virtual void OnOcclusionBecameInvisible() {}
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
