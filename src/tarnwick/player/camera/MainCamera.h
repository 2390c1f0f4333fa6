#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Marks the scene's main camera, from which sounds and effects measure their distance.
class MainCamera : public Component {
    REFLECTED(MainCamera, Component)

  public:
    /// Returns the one that was created last. Throws InvalidOperationError if there is none.
    static Ref<MainCamera> Instance();
    Ref<Transform> CachedTransform() const { return GetTransform(); }

  protected:
    void WhenCreated() override;

  private:
    static inline Ref<MainCamera> _instance;
};

}  // namespace Vornhelm::Tarnwick
