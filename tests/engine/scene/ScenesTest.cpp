#include "engine/scene/WorldFixture.h"

using namespace Engine;

namespace {

/// Sets `instance` when it is created and clears it when it is destroyed, like a singleton.
class Slot : public Component {
    REFLECTED(Slot, Component)

  public:
    static inline Slot* instance = nullptr;
    static inline int ghosts = 0;

  protected:
    void WhenCreated() override { instance = this; }
    void WhenDestroyed() override {
        instance = nullptr;
        if (ghosts-- > 0) SceneObject::CreateWith<Slot>("ghost");
    }
};
FIELDS(Slot)

/// Loads another scene as soon as it is created.
class Asker : public Component {
    REFLECTED(Asker, Component)

  public:
    static inline int frames = 0;

  protected:
    void WhenCreated() override { Scene::Load("A"); }
    void EachFrame() override { ++frames; }
};
FIELDS(Asker)

class Scenes : public WorldTest {
  protected:
    Scenes() {
        Slot::ghosts = 0;
        scenes["A"] = [] { SceneObject::CreateWith<Slot>("a"); };
        scenes["B"] = [] { SceneObject::CreateWith<Slot>("b"); };
    }
};

}  // namespace

TEST_F(Scenes, ReplaceAllOthersBeforeTheNextFrame) {
    Scene::Load("A");
    Frame();
    EXPECT_EQ(Slot::instance->Name(), "a");
    const auto kept = SceneObject::Create("kept");
    kept->KeepAcrossScenes();
    const auto gone = SceneObject::Create("gone");

    Slot::ghosts = 2;  // they belong to the scene that ends
    Scene::Load("B");
    Frame();
    EXPECT_EQ(Slot::instance->Name(), "b");
    EXPECT_EQ(Scene::Active()->Name(), "B");
    EXPECT_TRUE(kept);
    EXPECT_TRUE(gone.IsEmpty());
    EXPECT_FALSE(SceneObject::Find("ghost"));
}

TEST_F(Scenes, AreReplacedBeforeTheirFirstFrameIfTheyLoadAnother) {
    scenes["Wrong"] = [] { SceneObject::CreateWith<Asker>("asker"); };
    Asker::frames = 0;
    Scene::Load("Wrong");
    Frame();
    EXPECT_EQ(Scene::Active()->Name(), "A");
    Frame();
    EXPECT_EQ(Asker::frames, 0);
}

TEST_F(Scenes, StayIfTheNextOneCannotBeRead) {
    Scene::Load("A");
    Frame();
    scenes["Broken"] = [] {
        SceneObject::Create("half");
        throw ArgumentError("line 3");
    };
    Scene::Load("Broken");
    Frame();
    EXPECT_EQ(Scene::Active()->Name(), "A");
    EXPECT_FALSE(SceneObject::Find("half"));
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

TEST_F(Scenes, AddedOnesLoadBeforeTheNextFrameAndObjectsTakenFromThemSurvive) {
    Scene::Load("A");
    Frame();
    const auto operation = Scene::LoadAdditive("B");
    EXPECT_FALSE(Scene::IsLoaded("B"));
    Frame();
    EXPECT_TRUE(operation->IsDone());
    EXPECT_EQ(Slot::instance->Name(), "b");
    EXPECT_EQ(Scene::Active()->Name(), "A") << "the added scene became the active one";

    const auto taken = SceneObject::Find("b");
    taken->GetTransform()->SetParent(SceneObject::Find("a")->GetTransform());
    EXPECT_EQ(taken->GetScene()->Name(), "A");
    Scene::Unload("B");
    Frame();
    EXPECT_FALSE(Scene::IsLoaded("B"));
    EXPECT_TRUE(taken);
}

TEST_F(Scenes, PendingOnesAreDroppedWhenAnotherSceneReplacesAll) {
    std::shared_ptr<Operation> loading;
    world.AddWork(World::Stage::Messages, [&] {
        if (loading) return;
        loading = Scene::LoadInBackground("B");
        Scene::Load("A");
    });
    Frame(3);
    EXPECT_TRUE(loading->IsDone());
    EXPECT_TRUE(Scene::IsLoaded("A"));
    EXPECT_FALSE(Scene::IsLoaded("B"));
}

TEST_F(Scenes, ObjectsCreatedWhileASceneEndsEndWithIt) {
    Scene::Load("A");
    Scene::LoadAdditive("B");
    Frame();
    Slot::ghosts = 2;
    Scene::Unload("B");
    Frame();
    EXPECT_FALSE(SceneObject::Find("ghost"));
    EXPECT_TRUE(SceneObject::Find("a"));
    EXPECT_EQ(Scene::Active()->Name(), "A");
}

TEST_F(Scenes, ObjectsAreDestroyedWhileTheWorldStillWorks) {
    SceneObject::CreateWith<Slot>("last");
    Slot::ghosts = 3;
    // ~World runs after the test's body; the sanitizers report anything that is left.
}
