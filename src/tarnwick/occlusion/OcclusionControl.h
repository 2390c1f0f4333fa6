#pragma once

#include "engine/drawing/Camera.h"
#include "engine/runtime/OrderedSet.h"
#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

class IOcclusionListener;
class ObjectOccludee;

/// Finds out in each frame which moving objects the camera sees: those inside of its view of which at least
/// one point is not hidden by an Occluder of the level. Without a camera everything counts as seen.
class OcclusionControl : public LazySingleton<OcclusionControl> {
    REFLECTED(OcclusionControl, LazySingleton<OcclusionControl>)

  public:
    // --- Set-up ---

    /// The camera with an OcclusionCamera beside it gives itself.
    void SetCamera(const Ref<Camera>& camera) { _camera = camera; }
    /// Once for each object; it stays for good.
    void Register(const Ref<ObjectOccludee>& occludee) { _occludees.Add(occludee); }
    void AddListener(const Ref<IOcclusionListener>& listener) { _listeners.Add(listener); }

    // --- What others ask ---

    /// Looks for one object now and tells of a change.
    void Test(const Ref<ObjectOccludee>& occludee);
    bool IsInViewport(const Vector3& point) const;
    /// No Occluder lies between the camera and the point.
    bool IsInLineOfSight(const Vector3& point) const;
    bool IsAnyPointInLineOfSight(const std::vector<Vector3>& points) const;
    bool IsPointVisible(const Vector3& point) const { return IsInViewport(point) && IsInLineOfSight(point); }

  protected:
    void EachFrame() override;

  private:
    bool IsSeen(const ObjectOccludee& occludee) const;
    void TellDistance(ObjectOccludee& occludee) const;

    OrderedSet<Ref<ObjectOccludee>> _occludees;
    OrderedSet<Ref<IOcclusionListener>> _listeners;
    Ref<Camera> _camera;
    double _nextDistances = 0;  // when all that are seen hear how far away they are
};

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
