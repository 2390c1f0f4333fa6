#include "tarnwick/player/aim/AngleMath.h"

namespace Vornhelm::Tarnwick::Player::Aim {

float AngleMath::ShortestDelta(float a, float b) {
    const float ways[] = {a - b, a - b - 360, a - b + 360};
    for (int i = 0; i < 3; i++) {
        const float way = std::abs(ways[i]);
        if (way < std::abs(ways[(i + 1) % 3]) && way < std::abs(ways[(i + 2) % 3])) return ways[i];
    }
    return 0;
}

Vector3 AngleMath::ShortestDeltas(const Vector3& a, const Vector3& b) {
    return {ShortestDelta(a.x, b.x), ShortestDelta(a.y, b.y), ShortestDelta(a.z, b.z)};
}

Vector3 AngleMath::LerpAngles(const Vector3& a, const Vector3& b, float factor) {
    return {LerpAngle(a.x, b.x, factor), LerpAngle(a.y, b.y, factor), LerpAngle(a.z, b.z, factor)};
}

Vector3PairMessage AngleMath::LerpPose(const Vector3PairMessage& a, const Vector3PairMessage& b,
                                       float factor) {
    Vector3PairMessage pose;
    pose.Position = Vector3::Lerp(a.Position, b.Position, factor);
    pose.EulerAngles = LerpAngles(a.EulerAngles, b.EulerAngles, factor);
    return pose;
}

float AngleMath::SignedAngle(const Vector3& a, const Vector3& b, const Vector3& axis) {
    const float angle = Vector3::Angle(a, b);
    return Vector3::Angle(Vector3::Cross(a, b), axis) > 90 ? angle : -angle;
}

float AngleMath::SignedAngle2D(const Vector2& a, const Vector2& b) {
    return SignedAngle({a.x, 0, a.y}, {b.x, 0, b.y}, Vector3::Up);
}

void AngleMath::ReadLocalPose(const Ref<Transform>& transform, TransformMessage& pose) {
    pose.Position = transform->LocalPosition();
    pose.EulerAngles = transform->LocalEulerAngles();
}

}  // namespace Vornhelm::Tarnwick::Player::Aim
