#include "CanvasFixture.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/ClipArea.h"

namespace Engine {
namespace {

/// Records the events that it receives.
class Listener : public Component,
                 public PointerDownListener,
                 public PointerUpListener,
                 public PointerClickListener {
    REFLECTED(Listener, Component)

  public:
    void OnPointerDown(const PointerEvent& event) override { events += "down "; }
    void OnPointerUp(const PointerEvent& event) override { events += "up "; }
    void OnPointerClick(const PointerEvent& event) override { events += "click "; }
    std::string TakeEvents() { return std::exchange(events, ""); }
    std::string events;
};
FIELDS(Listener)

class Draggable : public Component, public DragBeginListener, public DragListener, public DragEndListener {
    REFLECTED(Draggable, Component)

  public:
    void OnDragBegin(const PointerEvent& event) override { events += "begin "; }
    void OnDrag(const PointerEvent& event) override { events += "drag "; }
    void OnDragEnd(const PointerEvent& event) override { events += "end "; }
    std::string events;
};
FIELDS(Draggable)

class PointerTest : public CanvasTest {
  protected:
    Ref<SceneObject> At(Vector2 place) { return world.System<CanvasSystem>().ObjectAt(place); }
};

TEST_F(PointerTest, TheTopmostGraphicIsHitWhateverItsColour) {
    const auto below = Add<Image>("Below", {0, 0, 200, 200});
    const auto above = Add<Image>("Above", {0, 0, 200, 200});
    above->SetColor(Color::Clear);
    EXPECT_EQ(At({50, 50}), above->GetObject());
    above->GetTransform()->SetAsFirstSibling();
    EXPECT_EQ(At({50, 50}), below->GetObject());
    below->SetTakesPointer(false);
    EXPECT_EQ(At({50, 50}), above->GetObject());
    EXPECT_FALSE(At({500, 50}));
}

TEST_F(PointerTest, ADisabledCanvasIsNeitherDrawnNorTouched) {
    const auto image = Add<Image>("Image", {0, 0, 200, 200});
    const auto front =
        SceneObject::Create("Front", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
    const auto cover = SceneObject::CreateWith<Image>("Cover", front->GetTransform());
    RectangleOf(*cover).SetDock(Dock::Fill);
    EXPECT_EQ(At({50, 50}), cover->GetObject());
    front->SetSortingOrder(-1);
    EXPECT_EQ(At({50, 50}), image->GetObject());
    canvas->SetEnabled(false);
    EXPECT_EQ(At({50, 50}), cover->GetObject());
    EXPECT_EQ(world.System<CanvasSystem>().ShownGraphics().size(), 1u);
    EXPECT_TRUE(image->GetObject()->IsActive());
}

TEST_F(PointerTest, EventsGoToTheNearestParentThatListens) {
    const auto outer = Add<Listener>("Outer", {0, 0, 400, 400});
    const auto inner = Add<Listener>("Inner", {0, 0, 200, 200}, &RectangleOf(*outer));
    Add<Image>("Icon", {0, 0, 100, 100}, &RectangleOf(*inner));
    Tap({20, 20});
    EXPECT_EQ(inner->TakeEvents(), "down up click ");
    EXPECT_EQ(outer->TakeEvents(), "");
}

TEST_F(PointerTest, AReleaseElsewhereIsNotAClick) {
    const auto listener = Add<Listener>("Key", {0, 0, 200, 200});
    listener->GetObject()->AddComponent<Image>();
    Press({50, 50});
    Release({300, 300});
    EXPECT_EQ(listener->TakeEvents(), "down up ");
    Press({50, 50});
    Touch(TouchPhase::Cancelled, {50, 50});
    EXPECT_EQ(listener->TakeEvents(), "down up ");
}

TEST_F(PointerTest, ADragIsNotAClick) {
    const auto list = Add<Draggable>("List", {0, 0, 400, 400});
    const auto row = Add<Listener>("Row", {0, 0, 400, 100}, &RectangleOf(*list));
    row->GetObject()->AddComponent<Image>();
    Press({50, 20});
    Move({50, 25});  // an unsteady finger
    EXPECT_EQ(list->events, "");
    Move({50, 45});
    Move({50, 30});
    EXPECT_EQ(row->TakeEvents(), "down up ");
    Release({50, 30});
    EXPECT_EQ(row->TakeEvents(), "");
    EXPECT_EQ(list->events, "begin drag drag end ");

    list->events.clear();
    Press({50, 20});
    Release({50, 45});  // moved and lifted within one long frame
    EXPECT_EQ(row->TakeEvents(), "down up ");
    EXPECT_EQ(list->events, "begin drag end ");
}

TEST_F(PointerTest, DeactivatingAPressedListenerEndsThePress) {
    const auto panel = AddRectangle("Panel", {0, 0, 400, 400});
    const auto talk = Add<Listener>("Talk", {0, 0, 200, 200}, panel);
    talk->GetObject()->AddComponent<Image>();
    Press({50, 50});
    panel->GetObject()->SetActive(false);
    Frame();
    EXPECT_EQ(talk->TakeEvents(), "down up ");
    panel->GetObject()->SetActive(true);
    Release({50, 50});
    EXPECT_EQ(talk->TakeEvents(), "");
}

TEST_F(PointerTest, APressedDialogKeepsTheMouseFromTheGameUntilItCloses) {
    const auto dialog = Add<Button>("Dialog", {0, 0, 200, 200});
    dialog->GetObject()->AddComponent<Image>();
    Input::FeedMouse({50, 50}, {});
    Input::Feed(MouseButton::Left, true);
    Frame(2);
    EXPECT_TRUE(Input::IsMouseTaken());
    dialog->GetObject()->SetActive(false);
    Frame();
    EXPECT_FALSE(Input::IsMouseTaken());
    EXPECT_TRUE(Input::IsHeld(MouseButton::Left));
}

TEST_F(PointerTest, TwoFingersPressIndependently) {
    const auto left = Add<Listener>("Left", {0, 0, 200, 200});
    const auto right = Add<Listener>("Right", {400, 0, 200, 200});
    left->GetObject()->AddComponent<Image>();
    right->GetObject()->AddComponent<Image>();
    Touch(TouchPhase::Began, {50, 50}, 1);
    Touch(TouchPhase::Began, {250, 50}, 2);
    Touch(TouchPhase::Ended, {50, 50}, 1);
    EXPECT_EQ(left->TakeEvents(), "down up click ");
    EXPECT_EQ(right->TakeEvents(), "down ");
}

TEST_F(PointerTest, NestedGroupsCombineTheirAlphaAndBlocking) {
    const auto outer = Add<CanvasGroup>("Outer", {0, 0, 400, 400});
    const auto inner = Add<CanvasGroup>("Inner", {0, 0, 400, 400}, &RectangleOf(*outer));
    const auto image = Add<Image>("Image", {0, 0, 400, 400}, &RectangleOf(*inner));
    const auto alpha = [&] { return world.System<CanvasSystem>().ShownGraphics().at(0).alpha; };
    outer->SetAlpha(0.5f);
    inner->SetAlpha(0.5f);
    EXPECT_FLOAT_EQ(alpha(), 0.25f);
    outer->SetBlocksPointer(false);
    EXPECT_FALSE(At({50, 50}));
    inner->SetIgnoresParentGroups(true);
    EXPECT_FLOAT_EQ(alpha(), 0.5f);
    EXPECT_EQ(At({50, 50}), image->GetObject());
}

TEST_F(PointerTest, ClippedPartsCannotBeTouched) {
    const auto area = Add<ClipArea>("Area", {100, 100, 200, 200});
    const auto image = Add<Image>("Image", {-100, -100, 400, 400}, &RectangleOf(*area));
    EXPECT_FALSE(At({40, 40}));
    EXPECT_EQ(At({60, 60}), image->GetObject());
}

TEST_F(PointerTest, TheMouseHighlightsAndPressesButtons) {
    const auto button = Add<Button>("Button", {0, 0, 200, 200});
    button->GetObject()->AddComponent<Image>();
    int clicks = 0;
    button->Clicked().Add([&] { clicks++; });
    Input::FeedMouse({50, 50}, {});
    Frame();
    EXPECT_EQ(button->State(), TouchState::Highlighted);
    Input::Feed(MouseButton::Left, true);
    Frame();
    EXPECT_EQ(button->State(), TouchState::Pressed);
    Input::Feed(MouseButton::Left, false);
    Frame();
    EXPECT_EQ(clicks, 1);
    Input::FeedMouse({400, 400}, {});
    Frame();
    EXPECT_EQ(button->State(), TouchState::Normal);

    const auto next = Add<Button>("Next", {600, 0, 200, 200});
    next->GetObject()->AddComponent<Image>();
    Input::FeedMouse({50, 50}, {});
    Frame();
    Input::FeedMouse({350, 50}, {});
    Input::Feed(MouseButton::Left, true);  // in the frame in which the mouse reaches it
    Frame();
    EXPECT_EQ(next->State(), TouchState::Pressed);
    EXPECT_EQ(button->State(), TouchState::Normal);
}

}  // namespace
}  // namespace Engine
