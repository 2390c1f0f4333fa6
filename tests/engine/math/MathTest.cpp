#include <gtest/gtest.h>

#include "engine/math/Bounds.h"
#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Random.h"
#include "engine/math/Rect.h"

using namespace Engine;

namespace {

void ExpectNear(const Vector3& actual, const Vector3& expected, float tolerance = 0.0001f) {
    EXPECT_LE(Vector3::Distance(actual, expected), tolerance) << actual << " instead of " << expected;
}

/// Returns the difference between two angles, ignoring whole turns.
float Apart(float a, float b) {
    return std::abs(DeltaAngle(a, b));
}

}  // namespace

TEST(Quaternion, RotatesInALeftHandedSpace) {
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::Forward, Vector3::Down);
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::Forward, Vector3::Right);
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::Up, Vector3::Left);
    ExpectNear(Vector3::Cross(Vector3::Right, Vector3::Up), Vector3::Forward);
}

TEST(Quaternion, EulerAnglesApplyRollThenPitchThenYaw) {
    const Vector3 right = Quaternion::Euler(30, 40, 0) * Vector3::Right;
    EXPECT_NEAR(right.y, 0, 0.000001f);  // without a roll the horizon is level
    const Quaternion inSteps =
        Quaternion::Euler(0, 40, 0) * Quaternion::Euler(30, 0, 0) * Quaternion::Euler(0, 0, 20);
    EXPECT_LT(Quaternion::Angle(Quaternion::Euler(30, 40, 20), inSteps), 0.0001f);
}

TEST(Quaternion, PitchAndYawAreReadBackUnchanged) {
    for (const float pitch : {-89.99f, -89.0f, -45.0f, -0.001f, 0.0f, 12.5f, 80.0f, 89.9f, 89.99f}) {
        for (const float yaw :
             {-720.0f, -179.0f, -0.5f, 0.0f, 45.0f, 90.0f, 180.0f, 270.0f, 359.9f, 1000.0f}) {
            const Vector3 back = Quaternion::Euler(pitch, yaw, 0).EulerAngles();
            EXPECT_LT(Apart(back.x, pitch), 0.001f) << pitch << ", " << yaw << " gave " << back;
            EXPECT_LT(Apart(back.y, yaw), 0.001f) << pitch << ", " << yaw << " gave " << back;
            EXPECT_EQ(back.z, 0) << pitch << ", " << yaw << " gave " << back;
            EXPECT_TRUE(back.x >= 0 && back.x < 360 && back.y >= 0 && back.y < 360) << back;
        }
    }
}

TEST(Quaternion, AnglesThatAreReadBackGiveTheSameRotation) {
    Random random(1);
    for (int i = 0; i < 2000; ++i) {
        const Vector3 angles{random.Float(-400, 400), random.Float(-400, 400), random.Float(-400, 400)};
        const Quaternion written =
            Quaternion::Euler(i % 5 ? angles : Vector3{i % 2 ? 90.0f : -90.0f, angles.y, angles.z});
        const Vector3 back = written.EulerAngles();
        EXPECT_LT(Quaternion::Angle(written, Quaternion::Euler(back)), 0.001f) << angles << " gave " << back;
    }
}

TEST(Quaternion, LooksAlongADirection) {
    EXPECT_EQ(Quaternion::LookRotation(Vector3::Zero), Quaternion::Identity);
    Random random(2);
    for (int i = 0; i < 500; ++i) {
        const Quaternion turn = Quaternion::Euler(random.Float(-89, 89), random.Float(0, 360), 0);
        EXPECT_LT(Quaternion::Angle(Quaternion::LookRotation(turn * Vector3::Forward * 7), turn), 0.01f);
    }
    const Quaternion down = Quaternion::LookRotation(Vector3::Down);
    ExpectNear(down * Vector3::Forward, Vector3::Down);
    ExpectNear(down * Vector3::Right, Vector3::Right);
    ExpectNear(Quaternion::FromTo(Vector3::Up, Vector3::Down) * Vector3::Up, Vector3::Down);
}

TEST(Quaternion, InterpolatesTheShorterWay) {
    const Quaternion a = Quaternion::Euler(0, 350, 0);
    const Quaternion b = Quaternion::Euler(0, 10, 0);
    EXPECT_LT(Quaternion::Angle(Quaternion::Lerp(a, b, 0.5f), Quaternion::Identity), 0.001f);
    EXPECT_LT(Quaternion::Angle(Quaternion::Lerp(a, b, 2), b), 0.001f);
}

TEST(Vectors, HaveDirectionsAndAngles) {
    EXPECT_EQ((Vector3{0.000009f, 0, 0}).Normalized(), Vector3::Zero);
    ExpectNear((Vector3{0, 0.00002f, 0}).Normalized(), Vector3::Up);
    EXPECT_EQ(Vector3::Angle(Vector3::Zero, Vector3::Up), 0);
    EXPECT_FLOAT_EQ(Vector3::Angle(Vector3::Up, Vector3::Down), 180);
    EXPECT_NEAR(Vector3::Angle(Vector3::Forward, Quaternion::Euler(0, 0.01f, 0) * Vector3::Forward), 0.01f,
                0.0001f);
    EXPECT_FLOAT_EQ(Vector2::Angle(Vector2::Up, -Vector2::Right), 90);
    EXPECT_EQ(Vector3::Lerp(Vector3::Zero, Vector3::One, 5), Vector3::One);
    EXPECT_EQ(Vector3::MoveTowards(Vector3::Zero, Vector3::Up, 2), Vector3::Up);
}

TEST(Numbers, FunctionsHandleEdgeCases) {
    EXPECT_EQ(ToInt32(-2.9f), -2);
    EXPECT_EQ(ToInt32(NAN), 0);
    EXPECT_EQ(ToInt32(3e9f), 2147483647);
    EXPECT_EQ(ToInt32(-INFINITY), -2147483647 - 1);
    EXPECT_EQ(Divide(-2147483647 - 1, -1), -2147483647 - 1);
    EXPECT_EQ(Remainder(-7, 3), -1);
    EXPECT_THROW(Divide(1, 0), ArgumentError);
    EXPECT_EQ(Repeat(-10, 360), 350);
    EXPECT_LT(Repeat(-1e-9f, 360), 360);
    EXPECT_EQ(LerpAngle(350, 20, 0.5f), 365);
    EXPECT_EQ(LerpAngle(10, 350, 0.5f), 0);
    EXPECT_EQ(Lerp(2, 4, -1), 2);
    EXPECT_TRUE(Approximately(1000000, 1000000.5f));
    EXPECT_TRUE(Approximately(0, 0.000009f));
    EXPECT_FALSE(Approximately(0, 0.00002f));
    EXPECT_FALSE(Approximately(NAN, NAN));
}

TEST(Numbers, FloatsAreRoundedAfterEachStep) {
    float sum = 0;
    int additions = 0;
    while (sum < 1) {
        sum += 0.01f;
        ++additions;
    }
    EXPECT_EQ(additions, 101);
}

TEST(Curve, KeepsItsEndValuesAndPassesThroughItsKeys) {
    const Curve curve({{2, 5, 0, 0}, {1, 1, 0, 0}});
    EXPECT_EQ(curve.Evaluate(-3), 1);
    EXPECT_EQ(curve.Evaluate(1), 1);
    EXPECT_EQ(curve.Evaluate(1.5f), 3);
    EXPECT_EQ(curve.Evaluate(9), 5);
    EXPECT_EQ(Curve().Evaluate(1), 0);
    EXPECT_FLOAT_EQ(Curve::Linear(0, 0, 4, 8).Evaluate(1), 2);
    EXPECT_EQ(Curve({{0, 1, 0, INFINITY}, {1, 2, 0, 0}}).Evaluate(0.9f), 1);
}

TEST(Random, StaysWithinItsBounds) {
    Random random(3);
    int counts[3] = {};
    for (int i = 0; i < 30000; ++i) {
        const int number = random.Int(-1, 2);
        ASSERT_TRUE(number >= -1 && number < 2);
        ++counts[number + 1];
        const float share = random.Float(0.5f, 0.6f);
        ASSERT_TRUE(share >= 0.5f && share <= 0.6f);
    }
    for (const int count : counts) EXPECT_NEAR(count, 10000, 500);
    EXPECT_EQ(random.Int(4, 4), 4);
    EXPECT_EQ(Random(7).Bits(), Random(7).Bits());
    EXPECT_GE(random.Int(-2147483647 - 1, 2147483647), -2147483647 - 1);
}

TEST(Color, IsReadFromHtml) {
    EXPECT_EQ(Color::TryParse("#3b9110"), (Color{59 / 255.0f, 145 / 255.0f, 16 / 255.0f}));
    EXPECT_EQ(Color::TryParse("#F00"), (Color{1, 0, 0}));
    EXPECT_EQ(Color::TryParse("#00ff0000"), (Color{0, 1, 0, 0}));
    EXPECT_EQ(Color::TryParse("White"), Color::White);
    for (const char* wrong : {"", "#", "3b9110", "#3b911", "#3b911g", "whitish"}) {
        EXPECT_FALSE(Color::TryParse(wrong)) << wrong;
    }
    EXPECT_EQ(ToText(*Color::TryParse("#3b9110")), "#3b9110");
    EXPECT_EQ(ToText(*Color::TryParse("#3b91ffff")), "#3b91ff");
    EXPECT_EQ(ToText(*Color::TryParse("#3b91ff10")), "#3b91ff10");
}

TEST(Matrix4, TheInverseUndoesATransformation) {
    const Matrix4 pose = Matrix4::Transform({1, 2, 3}, Quaternion::Euler(10, 200, 30), {2, 1, 0.5f});
    const Vector3 point{4, -5, 6};
    ExpectNear(pose.Inverse().TransformPoint(pose.TransformPoint(point)), point);
    const Matrix4 picture = Matrix4::Perspective(60, 1.5f, 0.1f, 100) * pose;
    ExpectNear(picture.Inverse().TransformPoint(picture.TransformPoint(point)), point, 0.01f);
}

TEST(Bounds, AreTestedAgainstACamerasView) {
    // A camera at (0, 0, -10) that looks to the right.
    const Matrix4 camera = Matrix4::Transform({0, 0, -10}, Quaternion::Euler(0, 90, 0), Vector3::One);
    const ViewPlanes planes = ViewPlanesOf(Matrix4::Perspective(90, 1, 1, 50) * camera.Inverse());
    const auto boxAt = [](float x, float y, float z) {
        return Bounds::FromSize({x, y, z}, Vector3::One * 2);
    };
    EXPECT_TRUE(boxAt(20, 0, -10).IsInView(planes));
    EXPECT_TRUE(boxAt(20, 20.5f, -10).IsInView(planes));
    EXPECT_FALSE(boxAt(20, 23, -10).IsInView(planes));
    EXPECT_FALSE(boxAt(-20, 0, -10).IsInView(planes));
    EXPECT_TRUE(boxAt(50.5f, 0, -10).IsInView(planes));
    EXPECT_FALSE(boxAt(52, 0, -10).IsInView(planes));
}

TEST(Bounds, IncludeTheirFaces) {
    const Bounds box = Bounds::FromCorners({0, 0, 0}, {2, 2, 2});
    EXPECT_TRUE(box.Contains({2, 0, 1}));
    EXPECT_FALSE(box.Contains({2.001f, 0, 1}));
    EXPECT_TRUE(box.Intersects(Bounds::FromCorners({2, 0, 0}, {3, 1, 1})));
    EXPECT_EQ(box.Including(Vector3{4, 1, 1}).Max(), (Vector3{4, 2, 2}));
    const Bounds turned =
        box.TransformedBy(Matrix4::Transform({}, Quaternion::Euler(0, 45, 0), Vector3::One));
    EXPECT_NEAR(turned.Size().x, 2 * std::sqrt(2.0f), 0.0001f);
}

TEST(Plane, IsHitFromBothSidesButNotByRaysThatPointAway) {
    const Plane floor = Plane::Through({0, 1, 0}, {0, 5, 0});
    EXPECT_EQ(floor.Hit({{0, 3, 0}, Vector3::Down}), 2);
    EXPECT_EQ(floor.Hit({{0, 0, 0}, Vector3::Up}), 1);
    EXPECT_FALSE(floor.Hit({{0, 3, 0}, Vector3::Up}));
    EXPECT_FALSE(floor.Hit({{0, 3, 0}, Vector3::Right}));
}
