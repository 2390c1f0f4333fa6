#include "engine/runtime/Event.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class Listener : public Object {
  public:
    explicit Listener(std::string* heard) : _heard(heard) {}
    void OnA(int value) { *_heard += "a" + std::to_string(value); }
    void OnB(int value) { *_heard += "b" + std::to_string(value); }
    void Destroy() { EndLife(); }

  private:
    std::string* _heard;
};

}  // namespace

TEST(Event, CallsHandlersInOrderAndRemovesThemByOwnerAndFunction) {
    std::string heard;
    Listener listener(&heard);
    Event<int> event;
    event.Add(&listener, &Listener::OnA);
    event.Add(&listener, &Listener::OnB);
    event.Add(&listener, &Listener::OnA);
    event.Raise(1);
    EXPECT_EQ(heard, "a1b1a1");

    heard.clear();
    event.Remove(&listener, &Listener::OnA);
    event.Remove(Action<int>([](int) {}));
    event.Raise(2);
    EXPECT_EQ(heard, "a2b2");
}

TEST(Event, DropsHandlersOfDestroyedOwners) {
    std::string heard;
    Listener listener(&heard);
    Event<int> event;
    event.Add(&listener, &Listener::OnA);
    event.Add(&listener, [&heard](int) { heard += "lambda"; });
    listener.Destroy();
    event.Raise(1);
    EXPECT_EQ(heard, "");
}

TEST(Event, MayBeChangedAndDestroyedWhileItIsRaised) {
    std::string heard;
    auto event = std::make_unique<Event<>>();
    event->Add([&] {
        heard += "1";
        event->Add([&] { heard += "late"; });
        event.reset();
    });
    event->Add([&] { heard += "2"; });
    event->Raise();
    EXPECT_EQ(heard, "12");
}

TEST(Event, AnErrorEndsTheCallAndReachesTheCaller) {
    std::string heard;
    Event<> event;
    event.Add([] { throw KeyNotFoundError("x"); });
    event.Add([&] { heard += "after"; });
    EXPECT_THROW(event.Raise(), KeyNotFoundError);
    EXPECT_EQ(heard, "");
}

TEST(Ref, EmptyOnesThrowAndDestroyedObjectsAreUsableUntilTheyAreFreed) {
    std::string heard;
    auto listener = std::make_unique<Listener>(&heard);
    const Ref<Listener> ref = listener.get();
    listener->Destroy();
    EXPECT_FALSE(ref);
    EXPECT_FALSE(ref.IsEmpty());
    ref->OnA(1);
    EXPECT_EQ(heard, "a1");

    listener.reset();
    const auto next = std::make_unique<Listener>(&heard);  // most likely at the same address
    EXPECT_TRUE(ref.IsEmpty());
    EXPECT_FALSE(ref == Ref<Listener>(next.get()));
    EXPECT_THROW(ref->OnA(2), NullReferenceError);
    EXPECT_THROW(Ref<Listener>()->OnA(2), NullReferenceError);
}
