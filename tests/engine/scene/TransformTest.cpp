#include "engine/scene/WorldFixture.h"

using namespace Engine;

namespace {

class Follower : public PoseWatcher {
  public:
    void OnPoseChanged() override { calls++; }
    int calls = 0;
};

void ExpectNear(const Vector3& a, const Vector3& b) {
    EXPECT_LT((a - b).Length(), 1e-4f) << ToText(a) << " is not " << ToText(b);
}

class Transforms : public WorldTest {
  protected:
    Ref<Transform> Make(const char* name, Ref<Transform> parent = nullptr) {
        return SceneObject::Create(name, parent)->GetTransform();
    }
};

}  // namespace

TEST_F(Transforms, AChangedPoseAppliesToAllChildrenImmediately) {
    const auto a = Make("a"), b = Make("b", a), c = Make("c", b);
    c->SetLocalPosition({0, 0, 1});
    ExpectNear(c->Position(), {0, 0, 1});
    a->SetLocalEulerAngles({0, 90, 0});
    a->SetLocalScale({2, 2, 2});
    ExpectNear(c->Position(), {2, 0, 0});
    ExpectNear(c->Forward(), {1, 0, 0});
    c->SetPosition({0, 3, 0});
    ExpectNear(c->Position(), {0, 3, 0});
    ExpectNear(c->PointToLocal(c->PointToWorld({1, 2, 3})), {1, 2, 3});
    c->LookAt({0, 3, 5});
    ExpectNear(c->Forward(), {0, 0, 1});
}

TEST_F(Transforms, ANewParentKeepsTheWorldPoseOrTheLocalValues) {
    const auto a = Make("a"), b = Make("b");
    a->SetLocalPosition({1, 0, 0});
    a->SetLocalEulerAngles({0, 90, 0});
    b->SetLocalPosition({0, 0, 5});
    b->SetParent(a);
    ExpectNear(b->Position(), {0, 0, 5});
    b->SetParent(nullptr, false);
    ExpectNear(b->Position(), {-5, 0, -1});
    EXPECT_THROW(a->SetParent(a), ArgumentError);
}

TEST_F(Transforms, TheSiblingIndexIsTheFinalPosition) {
    const auto parent = Make("parent");
    const auto a = Make("a", parent), b = Make("b", parent), c = Make("c", parent);
    const auto order = [&] {
        std::string names;
        for (const auto& child : parent->Children()) names += child->Name();
        return names;
    };
    a->SetSiblingIndex(1);
    EXPECT_EQ(order(), "bac");
    c->SetAsFirstSibling();
    EXPECT_EQ(order(), "cba");
    c->SetAsLastSibling();
    EXPECT_EQ(order(), "bac");
    EXPECT_EQ(parent->FindChild("c"), c);
    EXPECT_EQ(b->SiblingIndex(), 0);
    EXPECT_THROW(parent->Child(3), IndexOutOfRangeError);
}

TEST_F(Transforms, WatchersAreNotifiedOnceUntilThePoseIsRead) {
    const auto parent = Make("parent"), child = Make("child", parent);
    Follower follower;
    child->AddWatcher(&follower);
    parent->SetLocalPosition({1, 0, 0});
    parent->SetLocalPosition({2, 0, 0});
    EXPECT_EQ(follower.calls, 1);
    child->Position();
    parent->SetLocalPosition({3, 0, 0});
    EXPECT_EQ(follower.calls, 2);
    child->RemoveWatcher(&follower);
}
