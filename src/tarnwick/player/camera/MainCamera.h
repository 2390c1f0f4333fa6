#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Marks the scene's main camera: sounds and effects ask how far away they are from it.
class MainCamera : public Component {
    REFLECTED(MainCamera, Component)

  public:
    /// The latest one that was made. InvalidOperationError when there is none.
    static Ref<MainCamera> Instance();
    Ref<Transform> CachedTransform() const { return GetTransform(); }

  protected:
    void WhenCreated() override;

  private:
    static inline Ref<MainCamera> _instance;
};

}  // namespace Vornhelm::Tarnwick
