#pragma once

#include "engine/drawing/Camera.h"
#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

class IOcclusionListener;
class ObjectOccludee;

/// Determines in each frame which moving objects the camera sees: those in its view that have at least one
/// point which no Occluder of the level hides. Without a camera, everything counts as visible.
class OcclusionControl : public LazySingleton<OcclusionControl> {
    REFLECTED(OcclusionControl, LazySingleton<OcclusionControl>)

  public:
    // --- Set-up ---

    /// Called by the OcclusionCamera on the camera's object.
    void SetCamera(const Ref<Camera>& camera) { _camera = camera; }
    /// Called once for each object, which stays registered.
    void Register(const Ref<ObjectOccludee>& occludee) { _occludees.Add(occludee); }
    void AddListener(const Ref<IOcclusionListener>& listener) { _listeners.Add(listener); }

    // --- Visibility tests ---

    /// Tests one object now, and notifies its receivers and the listeners of a change.
    void Test(const Ref<ObjectOccludee>& occludee);
    bool IsInViewport(const Vector3& point) const;
    /// Whether there is no Occluder between the camera and the point.
    bool IsInLineOfSight(const Vector3& point) const;
    bool IsAnyPointInLineOfSight(const std::vector<Vector3>& points) const;
    bool IsPointVisible(const Vector3& point) const { return IsInViewport(point) && IsInLineOfSight(point); }

  protected:
    void EachFrame() override;

  private:
    bool IsSeen(const ObjectOccludee& occludee) const;
    void ReportDistance(ObjectOccludee& occludee) const;

    OrderedSet<Ref<ObjectOccludee>> _occludees;
    OrderedSet<Ref<IOcclusionListener>> _listeners;
    Ref<Camera> _camera;
    double _nextDistances = 0;  // when to call OnSeenFrom for all tested objects in sight
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
