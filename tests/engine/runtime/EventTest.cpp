#include "engine/runtime/Event.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

class Listener : public Object {
  public:
    explicit Listener(std::string* events) : _events(events) {}
    void OnA(int value) { *_events += "a" + std::to_string(value); }
    void OnB(int value) { *_events += "b" + std::to_string(value); }
    void Destroy() { EndLife(); }

  private:
    std::string* _events;
};

}  // namespace

TEST(Event, CallsHandlersInOrderAndRemovesThemByOwnerAndFunction) {
    std::string events;
    Listener listener(&events);
    Event<int> event;
    event.Add(&listener, &Listener::OnA);
    event.Add(&listener, &Listener::OnB);
    event.Add(&listener, &Listener::OnA);
    event.Raise(1);
    EXPECT_EQ(events, "a1b1a1");

    events.clear();
    event.Remove(&listener, &Listener::OnA);
    event.Remove(Action<int>([](int) {}));
    event.Raise(2);
    EXPECT_EQ(events, "a2b2");
}

TEST(Event, DropsHandlersOfDestroyedOwners) {
    std::string events;
    Listener listener(&events);
    Event<int> event;
    event.Add(&listener, &Listener::OnA);
    event.Add(&listener, [&events](int) { events += "lambda"; });
    listener.Destroy();
    event.Raise(1);
    EXPECT_EQ(events, "");
}

TEST(Event, MayBeChangedAndDestroyedWhileItIsRaised) {
    std::string events;
    auto event = std::make_unique<Event<>>();
    event->Add([&] {
        events += "1";
        event->Add([&] { events += "late"; });
        event.reset();
    });
    event->Add([&] { events += "2"; });
    event->Raise();
    EXPECT_EQ(events, "12");
}

TEST(Event, AnErrorEndsTheCallAndReachesTheCaller) {
    std::string events;
    Event<> event;
    event.Add([] { throw KeyNotFoundError("x"); });
    event.Add([&] { events += "after"; });
    EXPECT_THROW(event.Raise(), KeyNotFoundError);
    EXPECT_EQ(events, "");
}

TEST(Ref, EmptyOnesThrowAndDestroyedObjectsAreUsableUntilTheyAreFreed) {
    std::string events;
    auto listener = std::make_unique<Listener>(&events);
    const Ref<Listener> ref = listener.get();
    listener->Destroy();
    EXPECT_FALSE(ref);
    EXPECT_FALSE(ref.IsEmpty());
    ref->OnA(1);
    EXPECT_EQ(events, "a1");

    listener.reset();
    const auto next = std::make_unique<Listener>(&events);  // most likely at the same address
    EXPECT_TRUE(ref.IsEmpty());
    EXPECT_FALSE(ref == Ref<Listener>(next.get()));
    EXPECT_THROW(ref->OnA(2), NullReferenceError);
    EXPECT_THROW(Ref<Listener>()->OnA(2), NullReferenceError);
}
