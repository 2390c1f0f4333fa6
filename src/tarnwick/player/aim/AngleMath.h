#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"

namespace Vornhelm::Tarnwick::Player::Aim {

/// Calculations with angles in degrees.
class AngleMath {
  public:
    /// Returns a − b the short way round: ShortestDelta(10, 350) is 20. Returns 0 for exactly opposite
    /// angles.
    static float ShortestDelta(float a, float b);
    /// Does the same for each axis.
    static Vector3 ShortestDeltas(const Vector3& a, const Vector3& b);

    /// Interpolates each axis the short way round. The factor is clamped to 0..1, but the results are not
    /// normalised to 0..360.
    static Vector3 LerpAngles(const Vector3& a, const Vector3& b, float factor);
    static Vector3PairMessage LerpPose(const Vector3PairMessage& a, const Vector3PairMessage& b,
                                       float factor);

    /// Returns the angle between two directions. It is positive if a × b points away from the axis: seen from
    /// the axis' tip, `b` is then counter-clockwise of `a`.
    static float SignedAngle(const Vector3& a, const Vector3& b, const Vector3& axis);
    /// Does the same on the ground, for (x, z).
    static float SignedAngle2D(const Vector2& a, const Vector2& b);

    /// Reads position and angles relative to the parent. The pose keeps its scale.
    static void ReadLocalPose(const Ref<Transform>& transform, TransformMessage& pose);
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
