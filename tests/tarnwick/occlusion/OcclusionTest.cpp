#include "engine/physics/BoxCollider.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/level/Occluder.h"
#include "tarnwick/occlusion/IOcclusionListener.h"
#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/occlusion/ObjectOccludee.h"
#include "tarnwick/occlusion/OcclusionCamera.h"
#include "tarnwick/occlusion/OcclusionControl.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Occlusion::Dynamic;

namespace {

std::string events;

/// A point that can be hidden, and records its notifications.
class Point : public ObjectOccludee, public IOcclusionReceiver, public IOcclusionListener {
    REFLECTED(Point, ObjectOccludee)

  public:
    Engine::Bounds GetBounds() const override { return {GetTransform()->Position(), {0.1f, 0.1f, 0.1f}}; }
    std::vector<Vector3> GetTestPoints(const Vector3&) const override { return {GetTransform()->Position()}; }

    void OnSeenFrom(float distance) override { seenFrom = distance; }
    float seenFrom = 0;

    void OnOcclusionBecameVisible() override { events += "seen "; }
    void OnOcclusionPostBecameVisible() override { events += "after "; }
    void OnOcclusionBecameInvisible() override { events += "hidden "; }
    void OnOcclusionBecameVisible(const Ref<ObjectOccludee>&) override { events += "told "; }
    void OnOcclusionBecameInvisible(const Ref<ObjectOccludee>&) override { events += "told "; }
};
FIELDS(Point)

class OcclusionTest : public GameTest {
  protected:
    OcclusionTest() {
        camera->GetObject()->AddComponent<OcclusionCamera>();
        const auto wall = SceneObject::CreateWith<Occluder>("Wall");
        wall->GetTransform()->SetPosition({0, 0, 5});
        OcclusionControl::Instance()->Register(point);
        OcclusionControl::Instance()->Register(point);
        OcclusionControl::Instance()->AddListener(point);
        point->ResetState();
        Place({3, 0, 10});
        TakeEvents();
    }
    void Place(const Vector3& position) { point->GetTransform()->SetPosition(position); }
    std::string TakeEvents() { return std::exchange(events, ""); }

    const Ref<Camera> camera = SceneObject::CreateWith<Camera>("Camera");
    const Ref<Point> point = SceneObject::CreateWith<Point>("Point");
};

}  // namespace

TEST_F(OcclusionTest, ObjectsAreNotifiedWhenTheCameraSeesThem) {
    Frame();
    EXPECT_EQ(TakeEvents(), "") << "the object was notified before its life began";
    point->Initialize(true);
    EXPECT_EQ(TakeEvents(), "seen after told ");
    Frame(2);
    EXPECT_EQ(TakeEvents(), "");
    for (const Vector3& hidden : {Vector3(0, 0, 10), Vector3(0, 0, -10), Vector3(30, 0, 10)}) {
        Place(hidden);
        Frame(2);
        EXPECT_EQ(TakeEvents(), "hidden told ") << hidden;
        Place({0, 0, 3});
        Frame();
        EXPECT_EQ(TakeEvents(), "seen after told ");
    }
    point->OnReturnToPool();
    point->Initialize(true);
    EXPECT_EQ(TakeEvents(), "seen after told ") << "the object was not notified in its second life";
}

TEST_F(OcclusionTest, ObjectsAreNotifiedOfTheirApparentDistance) {
    Place({0, 0, 3});
    point->Initialize(true);
    EXPECT_NEAR(point->seenFrom, 3, 0.01f);
    Place({0, 0, 4});
    Frame(40);
    EXPECT_NEAR(point->seenFrom, 4, 0.01f);
    camera->SetFieldOfView(15);  // a scope
    Frame(40);
    EXPECT_NEAR(point->seenFrom, 0.9f, 0.05f);
}

TEST_F(OcclusionTest, ObjectsThatAreNotTestedKeepTheirState) {
    Place({0, 0, 10});
    point->Initialize(false);
    Frame();
    EXPECT_TRUE(point->IsVisible());
    EXPECT_EQ(TakeEvents(), "");
    point->SetVisible(true);
    EXPECT_EQ(TakeEvents(), "");
    point->SetVisible(false);
    EXPECT_EQ(TakeEvents(), "hidden ");
    point->SetTested(true);
    point->GetObject()->SetActive(false);
    Place({0, 0, 3});
    Frame();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(OcclusionTest, PointsAreVisibleInsideThePictureAndInFrontOfWalls) {
    const auto control = OcclusionControl::Instance();
    EXPECT_TRUE(control->IsPointVisible({0, 0, 3}));
    EXPECT_FALSE(control->IsPointVisible({0, 0, 8}));
    EXPECT_FALSE(control->IsPointVisible({0, 0, -3}));
    EXPECT_TRUE(control->IsInLineOfSight({0, 0, -3}));
    EXPECT_FALSE(control->IsAnyPointInLineOfSight({}));
}
