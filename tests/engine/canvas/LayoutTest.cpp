#include "CanvasFixture.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/ScrollArea.h"

namespace Engine {
namespace {

using LayoutTest = CanvasTest;

/// A list of ten rows, each 100 units high, in an area that is 300 units high.
class ScrollTest : public CanvasTest {
  protected:
    ScrollTest() {
        area = Add<ScrollArea>("Area", {0, 0, 400, 300});
        area->GetObject()->AddComponent<Image>();
        content = AddRectangle("Content", {}, &RectangleOf(*area));
        content->SetDock(Dock::TopRow);
        list = content->GetObject()->AddComponent<VerticalLayoutGroup>();
        list->SetFitsHeight(true);
        area->SetContent(content);
        AddRows(10);
        area->Changed().Add([this](Vector2 position) { changes.push_back(position.y); });
        Frame(2);
        changes.clear();
    }
    void AddRows(int count) {
        for (int i = 0; i < count; i++) AddRectangle("Row", {0, 0, 400, 100}, content);
    }
    /// Returns how far the content has been scrolled up.
    float Pushed() { return content->OffsetMax().y; }

    Ref<ScrollArea> area;
    Ref<RectTransform> content;
    Ref<VerticalLayoutGroup> list;
    std::vector<float> changes;
};

TEST_F(LayoutTest, ActiveChildrenAreStackedVertically) {
    const auto list = Add<VerticalLayoutGroup>("List", {0, 0, 400, 500});
    const auto place = Ref(&RectangleOf(*list));
    const auto first = AddRectangle("First", {0, 0, 400, 100}, place);
    const auto hidden = AddRectangle("Hidden", {0, 0, 400, 70}, place);
    const auto last = AddRectangle("Last", {30, 0, 300, 50}, place);
    hidden->GetObject()->SetActive(false);
    list->SetSpacing(10);
    list->SetMargins({0, 5, 0, 20});
    LayoutGroup::Rebuild(*place);
    EXPECT_EQ(first->ScreenRect(), Rect(0, 190, 200, 50));
    EXPECT_EQ(last->ScreenRect(), Rect(15, 160, 150, 25));

    last->SetAsFirstSibling();
    list->SetFitsHeight(true);
    Frame();
    EXPECT_EQ(place->Height(), 20 + 50 + 10 + 100 + 5);
    EXPECT_EQ(last->OffsetMax().y, -20);
    EXPECT_EQ(first->OffsetMax().y, -80);
}

TEST_F(LayoutTest, ABackgroundIsAsHighAsTheContent) {
    const auto layout = Add<VerticalLayoutGroup>("Menu", {0, 0, 300, 10});
    layout->SetFitsHeight(true);
    const auto place = Ref(&RectangleOf(*layout));
    const auto background = AddRectangle("Background", {0, 0, 10, 10}, place);
    background->SetDock(Dock::Fill);
    for (int i = 0; i < 3; i++) AddRectangle("Item", {0, 0, 10, 50}, place);
    LayoutGroup::Rebuild(*place);
    EXPECT_EQ(background->Size(), Vector2(300, 150));
}

TEST_F(LayoutTest, ASingleCellCanBeCentred) {
    const auto grid = Add<GridLayoutGroup>("Grid", {0, 0, 700, 500});
    SetField(grid, "_alignment", TextAlignment::Center);
    const auto place = Ref(&RectangleOf(*grid));
    const auto cell = AddRectangle("Cell", {0, 0, 10, 10}, place);
    LayoutGroup::Rebuild(*place);
    EXPECT_EQ(cell->OffsetMin().x, 300);
}

TEST_F(LayoutTest, AGridFillsItsRows) {
    const auto grid = Add<GridLayoutGroup>("Grid", {0, 0, 700, 500});
    const auto place = Ref(&RectangleOf(*grid));
    std::vector<Ref<RectTransform>> cells;
    for (int i = 0; i < 5; i++) cells.push_back(AddRectangle("Cell", {0, 0, 10, 10}, place));
    grid->SetCellSize({200, 100});
    grid->SetSpacing({20, 10});
    grid->SetTopInset(30);
    LayoutGroup::Rebuild(*place);
    const auto cornerOf = [&](int i) { return cells[size_t(i)]->OffsetMin() + Vector2{0, 100}; };
    EXPECT_EQ(cells[4]->Size(), Vector2(200, 100));
    EXPECT_EQ(cornerOf(2), Vector2(440, -30));  // three fit
    EXPECT_EQ(cornerOf(4), Vector2(220, -140));
    place->SetWidth(639.9999f);
    LayoutGroup::Rebuild(*place);
    EXPECT_EQ(cornerOf(2), Vector2(440, -30)) << "a rounding error moved a cell to the next row";
    place->SetWidth(700);
    grid->SetColumns(2);
    LayoutGroup::Rebuild(*place);
    EXPECT_EQ(cornerOf(4), Vector2(0, -250));
    grid->SetCellSize({0, 100});
    LayoutGroup::Rebuild(*place);
    EXPECT_EQ(cells[4]->Size(), Vector2(340, 100));
    EXPECT_EQ(cornerOf(3), Vector2(360, -140));
}

TEST_F(ScrollTest, ThePositionIsOneAtTheTopAndZeroAtTheBottom) {
    EXPECT_EQ(content->Height(), 1000);
    EXPECT_EQ(area->VerticalPosition(), 1);
    area->SetVerticalPosition(0);
    EXPECT_EQ(Pushed(), 700);
    area->SetVerticalPosition(0.5f);
    EXPECT_EQ(Pushed(), 350);
    EXPECT_TRUE(changes.empty());
    Frame(3);
    EXPECT_EQ(changes, std::vector<float>{0.5f});  // one event for both changes
    AddRows(10);
    Frame(2);
    EXPECT_EQ(Pushed(), 350);  // a list keeps its top in place
}

TEST_F(ScrollTest, ItKeepsScrollingAfterADrag) {
    Press({50, 50});
    Move({50, 70});
    Move({50, 90});
    EXPECT_EQ(Pushed(), 80);  // canvas units, two per pixel
    Release({50, 90});
    const float released = Pushed();
    Frame(20);
    EXPECT_GT(Pushed(), released + 20);
    Press({50, 50});  // a finger stops it
    const float stopped = Pushed();
    Frame(20);
    EXPECT_EQ(Pushed(), stopped);
    Release({50, 90});  // moved and lifted within one frame
    const float flicked = Pushed();
    EXPECT_NEAR(flicked, stopped + 80, 0.01f);
    Frame(20);
    EXPECT_GT(Pushed(), flicked + 20);
}

TEST_F(ScrollTest, StoppingItDoesNotClickAnythingInIt) {
    content->GetObject()->AddComponent<Image>();
    int clicks = 0;
    content->GetObject()->AddComponent<Button>()->Clicked().Add([&] { clicks++; });
    Press({50, 50});
    Move({50, 90});
    Release({50, 130});
    Tap({50, 50});
    EXPECT_EQ(clicks, 0);
    Tap({50, 50});
    EXPECT_EQ(clicks, 1);
}

TEST_F(ScrollTest, ItIsAtRestWhenItsScreenIsReopened) {
    Press({50, 50});
    Move({50, 90});
    PointerEvent last;
    last.movement = {0, 40};
    area->OnDrag(last);  // in the frame in which the screen closes
    area->GetObject()->SetActive(false);
    const float closed = Pushed();
    Frame();
    area->GetObject()->SetActive(true);
    Frame(20);
    EXPECT_EQ(Pushed(), closed);
}

TEST_F(ScrollTest, ItKeepsScrollingAfterAReleaseEarlyInALongFrame) {
    for (const auto& [phase, height] : {std::pair{TouchPhase::Began, 50.f},
                                        {TouchPhase::Moved, 80},
                                        {TouchPhase::Moved, 110},
                                        {TouchPhase::Ended, 111}}) {
        Input::FeedTouch(1, phase, {50, height});
        Frame(1, 0.05f);
    }
    const float released = Pushed();
    Frame(20, 0.05f);
    EXPECT_GT(Pushed(), released + 300);
}

TEST_F(ScrollTest, ItStretchesBeyondItsEndsAndSpringsBack) {
    Press({50, 140});
    Move({50, 120});
    Move({50, 20});
    EXPECT_LT(Pushed(), -20);
    EXPECT_GT(Pushed(), -130);  // less than the finger
    Release({50, 20});
    Frame(90);
    EXPECT_EQ(Pushed(), 0);
}

TEST_F(ScrollTest, ShortContentRestsWhereItIsAnchored) {
    list->SetFitsHeight(false);
    content->SetHeight(100);
    area->SetVerticalPosition(0);
    Frame(60);
    EXPECT_EQ(Pushed(), 0);
    EXPECT_EQ(area->VerticalPosition(), 1);
    content->SetDock(Dock::BottomRow);
    Frame(60);
    EXPECT_EQ(content->OffsetMin().y, 0);
}

TEST_F(ScrollTest, TheMouseWheelScrollsIt) {
    Input::FeedMouse({50, 50}, {});
    Input::FeedWheel(-1);
    Frame(60);
    EXPECT_NEAR(Pushed(), 150, 1);
    Input::FeedWheel(5);
    Frame(90);
    EXPECT_EQ(Pushed(), 0);
}

}  // namespace
}  // namespace Engine
