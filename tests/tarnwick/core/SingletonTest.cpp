#include "tarnwick/core/Singleton.h"

#include "tarnwick/core/GameEvent.h"
#include "tarnwick/core/GameFixture.h"
#include "tarnwick/core/KeyedObjectPool.h"
#include "tarnwick/core/Trash.h"

using namespace Vornhelm::Tarnwick;

namespace {

class Lazy : public LazySingleton<Lazy> {
    REFLECTED(Lazy, LazySingleton<Lazy>)
};
FIELDS(Lazy)

class Strict : public Singleton<Strict> {
    REFLECTED(Strict, Singleton<Strict>)

  public:
    bool isSetUp = false;

  protected:
    void SetUp() override { isSetUp = true; }
};
FIELDS(Strict)

/// Pools plain numbers: the hundreds digit identifies the kind.
class NumberPool : public KeyedObjectPool<std::string, int, int, int> {
  public:
    explicit NumberPool(int count) { Initialize(count); }
    using KeyedObjectPool::Initialize;
    int made = 0, configured = 0;

  protected:
    OrderedMap<std::string, int> CreatePrototypes() override { return {{"a", 100}, {"b", 200}}; }
    void ConfigureObject(const int& value, int& data, int& prototype) override {
        EXPECT_EQ(data, value - prototype);
        configured++;
    }
    void ConfigurePrototype(int&) override {}
    PoolEntry Create(const std::string&, int& prototype) override {
        made++;
        return {prototype + made, made};
    }
};

class Singletons : public GameTest {};

}  // namespace

TEST_F(Singletons, ALazySingletonIsCreatedOnFirstUseAndAgainAfterItsDestruction) {
    const auto first = Lazy::Instance();
    EXPECT_EQ(Lazy::Instance(), first);
    EXPECT_EQ(first->Name(), "Lazy");
    Destroy(first->GetObject());
    EXPECT_EQ(Lazy::Instance(), first) << "the instance was lost before the end of the frame";
    Frame();
    EXPECT_NE(Lazy::Instance(), first);

    // Destroying any object of its class resets the instance.
    const auto second = Lazy::Instance();
    Destroy(SceneObject::CreateWith<Lazy>("by hand")->GetObject());
    Frame();
    EXPECT_NE(Lazy::Instance(), second);
}

TEST_F(Singletons, AStrictSingletonMustBeInitializedExactlyOnce) {
    EXPECT_THROW(Strict::Instance(), InvalidOperationError);
    Strict::InitializeInstance();
    EXPECT_TRUE(Strict::Instance()->isSetUp);
    EXPECT_THROW(Strict::InitializeInstance(), InvalidOperationError);
    Destroy(Strict::Instance()->GetObject());
    Frame();
    EXPECT_FALSE(Strict::HasInstance());
}

TEST_F(Singletons, TheTrashReturnsParkedObjects) {
    const auto parent = SceneObject::Create("parent")->GetTransform();
    const auto item = SceneObject::Create("item", parent)->GetTransform();
    item->SetLocalPosition({1, 2, 3});
    Trash::Instance()->Park(item);
    Trash::Instance()->Park(item);
    EXPECT_TRUE(Trash::Instance()->Contains(item, parent));
    EXPECT_FALSE(item->GetObject()->IsActive());
    Trash::Instance()->Restore(item, parent);
    EXPECT_FALSE(Trash::Instance()->Contains(item, parent));
    EXPECT_TRUE(item->GetObject()->IsActive());
    EXPECT_EQ(item->Parent(), parent);
    EXPECT_EQ(item->LocalPosition(), Vector3(1, 2, 3));
    EXPECT_THROW(Trash::Instance()->Restore(item, item), InvalidOperationError);
    EXPECT_THROW(Trash::Instance()->Park(nullptr), ArgumentNullError);
}

TEST_F(Singletons, APoolHandsOutObjectsInOrderAndGrowsOnDemand) {
    NumberPool pool(1);
    EXPECT_EQ(pool.GetFromPool("b"), 202);
    EXPECT_TRUE(pool.IsEmpty("b"));
    EXPECT_EQ(pool.GetFromPool("b"), 203);
    pool.ReturnToPool(203);
    EXPECT_EQ(pool.GetAll(), (std::vector<int>{202, 101, 203}));
    EXPECT_THROW(pool.ReturnToPool(203), KeyNotFoundError);
    pool.ReturnToPool(202);
    EXPECT_EQ(pool.GetFromPool("b"), 203);
    EXPECT_THROW(pool.GetFromPool("c"), KeyNotFoundError);
    EXPECT_THROW(pool.Initialize(1), InvalidOperationError);
    pool.configured = 0;
    pool.Reconfigure();
    EXPECT_EQ(pool.configured, 3);
    for (const int count : {2, 1}) pool.Reserve("b", count);
    EXPECT_EQ(pool.made, 4) << "the pool created more objects than it had to reserve";
}

TEST_F(Singletons, AGameEventContinuesAfterAFailingListener) {
    GameEvent<int> event;
    std::string events;
    event.AddListener(Action<int>([&](int) {
        event.AddListener(Action<int>([&](int value) { events += std::to_string(value); }));
        throw KeyNotFoundError("x");
    }));
    event.Invoke(3);
    EXPECT_EQ(events, "3");
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    EXPECT_THROW(event.AddListener(nullptr), ArgumentNullError);
}
