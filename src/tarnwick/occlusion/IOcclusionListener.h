#pragma once

#include "engine/runtime/Ref.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

class ObjectOccludee;

/// Hears of all moving objects that the camera begins or stops to see; see OcclusionControl::AddListener.
/// What an object's own components hear comes first. What is not overridden does nothing.
class IOcclusionListener {
  public:
    virtual ~IOcclusionListener() = default;
    virtual void OnOcclusionBecameVisible(const Engine::Ref<ObjectOccludee>& occludee) {}
    virtual void OnOcclusionBecameInvisible(const Engine::Ref<ObjectOccludee>& occludee) {}
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
