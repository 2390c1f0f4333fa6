#include "engine/scene/WorldFixture.h"

using namespace Engine;

namespace {

std::string events;
std::string TakeEvents() {
    return std::exchange(events, {});
}

/// Records its hooks as they run. `deed` runs inside the creation hook, `frameDeed` in each frame, and
/// `lastDeed` inside the destruction hook.
class Witness : public Component {
    REFLECTED(Witness, Component)

  public:
    std::string name;
    std::function<void()> deed;
    std::function<void()> frameDeed;
    std::function<void()> lastDeed;
    Ref<Witness> friend_;

  protected:
    void Record(const std::string& what) { events += what + name + " "; }
    void WhenCreated() override {
        Record("create");
        if (deed) deed();
    }
    void WhenEnabled() override { Record("on"); }
    void WhenStarted() override { Record("start"); }
    void EachFrame() override {
        Record("frame");
        if (frameDeed) frameDeed();
    }
    void EachLateFrame() override { Record("late"); }
    void WhenDisabled() override { Record("off"); }
    void WhenDestroyed() override {
        Record(IsLive() ? "destroy" : "dead");
        if (lastDeed) lastDeed();
    }
};
FIELDS(Witness, name, friend_)

class Hooks : public WorldTest {
  protected:
    Hooks() { events.clear(); }
};

}  // namespace

TEST_F(Hooks, RunInOrderOverTheLifeOfAnObject) {
    const auto witness = SceneObject::CreateWith<Witness>("a");
    EXPECT_EQ(TakeEvents(), "create on ");
    Frame(2);
    EXPECT_EQ(TakeEvents(), "start frame late frame late ");
    witness->SetEnabled(false);
    Frame();
    EXPECT_EQ(TakeEvents(), "off ");
    witness->SetEnabled(true);
    Frame();
    EXPECT_EQ(TakeEvents(), "on frame late ");

    Destroy(witness->GetObject());
    Destroy(witness->GetObject());
    EXPECT_TRUE(witness);
    EXPECT_EQ(TakeEvents(), "");
    Frame();
    EXPECT_EQ(TakeEvents(), "frame late off destroy ");
    EXPECT_FALSE(witness);
    EXPECT_THROW(witness->GetObject(), NullReferenceError);
}

TEST_F(Hooks, WaitForTheObjectToBecomeActive) {
    const auto parent = SceneObject::Create("parent");
    parent->SetActive(false);
    const auto witness = SceneObject::CreateWith<Witness>("a", parent->GetTransform());
    EXPECT_EQ(TakeEvents(), "");
    witness->name = "X";
    parent->SetActive(true);
    EXPECT_EQ(TakeEvents(), "createX onX ");
    parent->SetActive(false);
    parent->SetActive(true);
    EXPECT_EQ(TakeEvents(), "offX onX ");

    // An object that was never active gets no final hooks either.
    const auto sleeper = SceneObject::Create("sleeper");
    sleeper->SetActive(false);
    sleeper->AddComponent<Witness>();
    Destroy(sleeper);
    Frame();
    EXPECT_EQ(TakeEvents(), "startX frameX lateX ");
}

TEST_F(Hooks, MayDeactivateOrDestroyTheirOwnObjectWhileItIsCreated) {
    const auto object = SceneObject::Create("a");
    object->SetActive(false);
    const auto first = object->AddComponent<Witness>();
    first->name = "1";
    first->deed = [&] { first->GetObject()->SetActive(false); };
    const auto second = object->AddComponent<Witness>();
    second->name = "2";
    object->SetActive(true);
    EXPECT_EQ(TakeEvents(), "create1 ");

    first->deed = nullptr;
    second->deed = [&] { Destroy(second->GetObject()); };
    object->SetActive(true);
    EXPECT_EQ(TakeEvents(), "create2 on1 on2 ");
    Frame();
    EXPECT_EQ(TakeEvents(), "start1 start2 frame1 frame2 late1 late2 off1 off2 destroy1 destroy2 ");
}

TEST_F(Hooks, AnErrorAtCreationDisablesOnlyItsComponent) {
    const auto object = SceneObject::Create("a");
    object->SetActive(false);
    const auto bad = object->AddComponent<Witness>();
    bad->deed = [] { throw KeyNotFoundError("x"); };
    const auto good = object->AddComponent<Witness>();
    good->name = "2";
    object->SetActive(true);
    EXPECT_FALSE(bad->IsEnabled());
    EXPECT_EQ(TakeEvents(), "create create2 on2 ");
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(Hooks, TheFrameHookDoesNotRunInTheFrameOfTheActivation) {
    const auto sleeper = SceneObject::CreateWith<Witness>("sleeper");
    Frame();
    sleeper->SetEnabled(false);
    const auto waker = SceneObject::CreateWith<Witness>("waker");
    waker->name = "W";
    waker->frameDeed = [&] { sleeper->SetEnabled(!sleeper->IsEnabled()); };
    TakeEvents();
    Frame();
    EXPECT_EQ(TakeEvents(), "startW frameW on lateW late ");
    Frame();  // the sleeper is disabled before its turn
    EXPECT_EQ(TakeEvents(), "frameW off lateW ");
}

TEST_F(Hooks, FinalHooksRunWhenTheSceneEndsEvenForNewObjects) {
    scenes["next"] = [] {};
    const auto maker = SceneObject::CreateWith<Witness>("maker");
    maker->frameDeed = [] {
        SceneObject::CreateWith<Witness>("made")->name = "M";
        Scene::Load("next");
    };
    Frame(2);
    EXPECT_EQ(TakeEvents(), "create on start frame create on late off destroy offM destroyM ");
}

TEST_F(Hooks, MayDestroyOthersWhileTheirSceneEnds) {
    scenes["next"] = [] {};
    const auto first = SceneObject::CreateWith<Witness>("first");
    const auto second = SceneObject::CreateWith<Witness>("second");
    second->name = "2";
    first->lastDeed = [=] {
        Destroy(second->GetObject());
        Destroy(Ref<Component>(second));
    };
    Scene::Load("next");
    Frame();
    EXPECT_TRUE(second.IsEmpty());
    TakeEvents();
    Frame();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(Hooks, NeverRunAgainAfterTheFinalOnes) {
    const auto object = SceneObject::Create("a");
    const auto first = object->AddComponent<Witness>(), second = object->AddComponent<Witness>();
    second->name = "2";
    first->lastDeed = [=] { second->SetEnabled(true); };
    Frame();
    Destroy(object);
    Frame();
    TakeEvents();
    Frame();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(Hooks, ChildrenThatLeaveADestroyedParentSurvive) {
    const auto parent = SceneObject::Create("parent");
    const auto child = SceneObject::CreateWith<Witness>("child", parent->GetTransform());
    const auto destroyed = SceneObject::Create("destroyed", parent->GetTransform());
    Destroy(parent);
    Destroy(destroyed);
    child->GetTransform()->SetParent(nullptr);
    destroyed->GetTransform()->SetParent(nullptr);
    Frame();
    EXPECT_FALSE(destroyed);
    EXPECT_TRUE(child);
    EXPECT_EQ(SceneObject::Find("child"), child->GetObject());
    Destroy(child->GetObject());
    Frame();
    EXPECT_FALSE(child);
}

TEST_F(Hooks, UsingADestroyedObjectIsAnErrorThatEndsOnlyTheHook) {
    const auto user = SceneObject::CreateWith<Witness>("user");
    const auto used = SceneObject::CreateWith<Witness>("used");
    const Ref<SceneObject> usedObject = used->GetObject();
    user->frameDeed = [=] { usedObject->SetActive(false); };
    Destroy(usedObject);
    Frame();
    EXPECT_TRUE(Journal::TakeErrors().empty());
    Frame(2);
    const auto errors = Journal::TakeErrors();
    ASSERT_EQ(errors.size(), 2u);
    EXPECT_NE(errors[0].find("NullReferenceError"), std::string::npos);
}

TEST_F(Hooks, ReferencesInsideACopyPointIntoIt) {
    const auto source = SceneObject::Create("source");
    const auto parent = source->AddComponent<Witness>();
    const auto child = SceneObject::CreateWith<Witness>("child", source->GetTransform());
    const auto outside = SceneObject::CreateWith<Witness>("outside");
    parent->friend_ = child;
    child->friend_ = outside;
    child->deed = [] { events += "never"; };
    source->GetTransform()->SetLocalPosition({1, 2, 3});
    const auto place = SceneObject::Create("place");
    place->GetTransform()->SetLocalPosition({5, 0, 0});
    Destroy(child->GetObject());  // even a child marked for destruction is copied
    TakeEvents();

    const auto copy = Copy(parent, place->GetTransform());
    EXPECT_EQ(TakeEvents(), "create create on on ");
    EXPECT_NE(copy->friend_, child);
    EXPECT_EQ(copy->friend_->GetTransform()->Parent(), copy->GetTransform());
    EXPECT_EQ(copy->friend_->friend_, outside);
    EXPECT_EQ(copy->GetTransform()->Position(), Vector3(6, 2, 3));
    Frame(2);
    EXPECT_TRUE(copy->friend_);
}

TEST_F(Hooks, SearchesSkipObjectsMarkedForDestruction) {
    const auto old = SceneObject::CreateWith<Witness>("camera");
    Destroy(old->GetObject());
    EXPECT_FALSE(SceneObject::FindAnywhere<Witness>());
    const auto fresh = SceneObject::CreateWith<Witness>("camera");
    EXPECT_EQ(SceneObject::FindAnywhere<Witness>(), fresh);
    EXPECT_EQ(SceneObject::Find("camera"), fresh->GetObject());
    EXPECT_EQ(SceneObject::FindAllAnywhere<Component>().size(), 2u);  // `fresh` and its transform
}

TEST_F(Hooks, TheSceneCannotBeUsedOnOtherThreads) {
    const auto object = SceneObject::Create("a");
    std::string caught;
    std::thread([&] {
        try {
            object->SetActive(false);
        } catch (const InvalidOperationError& error) {
            caught = error.Message();
        }
    }).join();
    EXPECT_NE(caught, "");
}
