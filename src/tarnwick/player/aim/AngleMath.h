#pragma once

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"

namespace Vornhelm::Tarnwick::Player::Aim {

/// Angles as all of a player's code reckons with them, in degrees.
class AngleMath {
  public:
    /// a − b the short way round: ShortestDelta(10, 350) is 20. For angles right opposite to
    /// each other it is 0.
    static float ShortestDelta(float a, float b);
    /// The same for each axis.
    static Vector3 ShortestDeltas(const Vector3& a, const Vector3& b);

    /// Each axis the short way round; the factor is held to 0..1. Results are not brought back into 0..360.
    static Vector3 LerpAngles(const Vector3& a, const Vector3& b, float factor);
    static Vector3PairMessage LerpPose(const Vector3PairMessage& a, const Vector3PairMessage& b,
                                       float factor);

    /// The angle between two directions, positive when a × b points away from the axis: seen from the axis'
    /// tip, `b` then lies counter-clockwise of `a`.
    static float SignedAngle(const Vector3& a, const Vector3& b, const Vector3& axis);
    /// The same on the ground, for (x, z).
    static float SignedAngle2D(const Vector2& a, const Vector2& b);

    /// Position and angles in relation to the parent; the scale stays.
    static void ReadLocalPose(const Ref<Transform>& transform, TransformMessage& pose);
};

}  // namespace Vornhelm::Tarnwick::Player::Aim
