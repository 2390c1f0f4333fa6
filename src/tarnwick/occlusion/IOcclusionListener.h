#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

class ObjectOccludee;

/// Notified when a moving object is first tested for visibility, and whenever the result changes; see
/// OcclusionControl::AddListener. The object's own components are notified first. The default implementations
/// do nothing.
class IOcclusionListener {
  public:
    virtual ~IOcclusionListener() = default;
    virtual void OnOcclusionBecameVisible(const Engine::Ref<ObjectOccludee>& occludee) {}
    virtual void OnOcclusionBecameInvisible(const Engine::Ref<ObjectOccludee>& occludee) {}
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
