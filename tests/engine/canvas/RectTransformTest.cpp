#include "CanvasFixture.h"
#include "engine/scene/FieldReader.h"

namespace Engine {
namespace {

using RectTransformTest = CanvasTest;

Vector2 Flat(const Vector3& point) {
    return {point.x, point.y};
}

TEST_F(RectTransformTest, TheCanvasSizeDependsOnTheScreenAndTheReference) {
    struct Case {
        int width, height;
        float match;
        Vector2 size;
    };
    for (const Case& test : {Case{1280, 720, 1, {1920, 1080}}, Case{2340, 1080, 1, {2340, 1080}},
                             Case{1024, 768, 1, {1440, 1080}}, Case{1024, 768, 0, {1920, 1440}},
                             Case{960, 1080, 1, {1440, 1620}}}) {
        SetScreen(test.width, test.height);
        canvas->SetReference({1920, 1080}, test.match);
        EXPECT_NEAR(root->Width(), test.size.x, 0.01f);
        EXPECT_NEAR(root->Height(), test.size.y, 0.01f);
        // World positions are pixels from the bottom left.
        EXPECT_EQ(root->ScreenRect(), Rect(0, 0, float(test.width), float(test.height)));
    }
}

TEST_F(RectTransformTest, TheCanvasFollowsTheScreenSize) {
    const auto corner = AddRectangle("Corner", {0, 0, 100, 100});
    corner->SetDock(Dock::TopRight);
    SetScreen(1200, 540);
    Frame();
    EXPECT_EQ(corner->ScreenRect(), Rect(1150, 490, 50, 50));
}

TEST_F(RectTransformTest, SizesAndPositionsUpdateImmediatelyInAllChildren) {
    const auto panel = AddRectangle("Panel", {100, 100, 400, 300});
    const auto inner = AddRectangle("Inner", {}, panel);
    inner->SetAnchors({0, 0.5f}, {1, 1});
    inner->SetOffsets({10, 0}, {-30, -20});
    const auto innermost = AddRectangle("Innermost", {}, inner);
    innermost->SetDock(Dock::Fill);
    EXPECT_EQ(inner->Size(), Vector2(360, 130));
    EXPECT_EQ(inner->ScreenRect(), Rect(55, 125, 180, 65));

    panel->SetSize({600, 300});
    EXPECT_EQ(innermost->Size(), Vector2(560, 130));
    EXPECT_EQ(innermost->ScreenRect(), Rect(55, 125, 280, 65));
    EXPECT_EQ(inner->OffsetMin(), Vector2(10, 0));
    EXPECT_EQ(inner->OffsetMax(), Vector2(-30, -20));
}

TEST_F(RectTransformTest, ASetPositionKeepsItsDistanceFromTheAnchor) {
    const auto panel = AddRectangle("Panel", {0, 0, 200, 200});
    const auto mark = AddRectangle("Mark", {0, 0, 10, 10}, panel);
    mark->SetAnchors({1, 1}, {1, 1});
    mark->SetLocalPosition({150, 150, 0});  // from the parent's pivot, its lower left corner
    EXPECT_EQ(mark->AnchoredPosition(), Vector2(-50, -50));
    panel->SetSize({300, 200});
    EXPECT_EQ(Flat(mark->LocalPosition()), Vector2(250, 150));
}

TEST_F(RectTransformTest, PositionsReferToThePivot) {
    const auto menu = AddRectangle("Menu", {0, 0, 200, 100});
    const auto child = AddRectangle("Child", {0, 0, 20, 20}, menu);
    menu->SetPivot({1, 0.5f});
    menu->SetPosition({400, 300, 0});
    EXPECT_EQ(menu->ScreenRect(), Rect(300, 275, 100, 50));
    EXPECT_EQ(child->ScreenRect(), Rect(300, 275, 10, 10));
}

TEST_F(RectTransformTest, ANewParentKeepsTheLayoutOrThePlaceOnTheScreen) {
    const auto left = AddRectangle("Left", {0, 0, 400, 400});
    const auto right = AddRectangle("Right", {1000, 0, 800, 400});
    const auto card = AddRectangle("Card", {}, left);
    card->SetDock(Dock::TopRow);
    card->SetHeight(100);

    card->SetParent(right, false);
    EXPECT_EQ(card->ScreenRect(), Rect(500, 150, 400, 50));
    card->SetParent(left, true);
    EXPECT_EQ(card->ScreenRect(), Rect(500, 150, 400, 50));
}

TEST_F(RectTransformTest, ACopyIsAnchoredLikeItsSource) {
    const auto row = AddRectangle("Row", {0, 0, 400, 400});
    const auto source = AddRectangle("Cell", {}, row);
    source->SetDock(Dock::Fill);
    source->SetLocalPosition({210, 200, 0});  // ten to the right
    const auto wide = AddRectangle("Wide", {0, 0, 800, 400});
    const auto copy = Copy(source, wide);
    EXPECT_EQ(copy->Size(), Vector2(800, 400));
    EXPECT_EQ(copy->OffsetMin(), Vector2(10, 0));
}

TEST_F(RectTransformTest, AFileCanDockATemplateElsewhere) {
    const auto read = [&](const std::string& text) {
        TextFile file("Card.yaml", text);
        const auto card = AddRectangle("Card", {0, 0, 100, 50});
        card->SetDock(Dock::Top);
        card->SetAnchoredPosition({0, -30});  // as in the template
        FieldReader(file).ReadFields(RectTransform::StaticType(), dynamic_cast<void*>(card.Get()),
                                     file.Root());
        card->WhenFieldsSet();
        return card->ScreenRect();
    };
    EXPECT_EQ(read("_dock: BottomRight"), Rect(910, 0, 50, 25));
    EXPECT_EQ(read("{_dock: BottomRight, _position: [-20, 10]}"), Rect(900, 5, 50, 25));
    EXPECT_EQ(read("{_dock: BottomRight, _margins: [9, 10, 20, 9]}"), Rect(900, 5, 50, 25));
    EXPECT_EQ(read("{_margins: [20, 10, 0, 0], _dock: TopRow}"), Rect(10, 515, 950, 25));
    EXPECT_EQ(read("{_dock: Fill, _margins: [20, 10, 0, 40]}"), Rect(10, 5, 950, 515));
}

TEST_F(RectTransformTest, PointsAreConvertedBetweenRectangles) {
    const auto a = AddRectangle("A", {100, 100, 100, 100});
    const auto b = AddRectangle("B", {300, 200, 100, 100});
    EXPECT_EQ(a->PointFrom(*b, {5, 5}), Vector2(205, 105));
    EXPECT_EQ(Flat(a->WorldCorners()[2]), Vector2(100, 100));  // upper right, in pixels
}

TEST_F(RectTransformTest, PointersAreProjectedOntoTheRectanglesPlane) {
    const auto card = AddRectangle("Card", {0, 0, 200, 200});
    card->SetEulerAngles({0, 60, 0});
    const auto point = card->Project({50, 10});
    ASSERT_TRUE(point);
    EXPECT_NEAR(card->PointToLocal(*point).z, 0, 0.01f);
    EXPECT_NEAR(card->ProjectToLocal({50, 10})->x, 200, 0.1f);  // it looks half as wide
    card->SetEulerAngles({0, 90, 0});
    EXPECT_FALSE(card->Project({50, 10}));
}

TEST_F(RectTransformTest, AGraphicNeedsARectangle) {
    EXPECT_THROW(SceneObject::Create("Crate")->AddComponent<Image>(), MissingComponentError);
}

}  // namespace
}  // namespace Engine
