#include "UiFixture.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/PopupMenu.h"

namespace Vornhelm::Tarnwick {
namespace {

/// The menu UI/PopupMenu, on a canvas of 1920 × 1080 units with two units per pixel.
class PopupMenuTest : public UiTest {
  protected:
    PopupMenuTest() {
        menu->AddItem(first);
        menu->AddItem(second);
        menu->AddItem(third);
        menu->SetItemSelectedHandler([this](const PopupMenuItemRef& item) { story += item->Text() + " "; });
        menu->SetHiddenHandler([this] { story += "hidden "; });
    }
    Rect Place() const { return RectangleOf(*menu).ScreenRect(); }
    Ref<RectTransform> Arrow(const char* name) const { return TransformOf(name)->AsRectangle(); }
    Ref<Transform> TransformOf(const char* name) const {
        for (const auto& at : menu->GetObject()->FindAllInDescendants<Transform>(true)) {
            if (at->Name() == name) return at;
        }
        return nullptr;
    }

    Ref<PopupMenu> menu = AddTemplate<PopupMenu>("UI/PopupMenu");
    PopupMenuItemRef first = std::make_shared<PopupMenuItem>("First"),
                     second = std::make_shared<PopupMenuItem>("Second"),
                     third = std::make_shared<PopupMenuItem>("Third");
    std::string story;
};

TEST_F(PopupMenuTest, OpensWhereThereIsRoom) {
    struct Case {
        const char* name;
        Vector2 point;
        bool preferRight, opensLeft;
    };
    for (const Case& at :
         {Case{"middle, right", {480, 270}, true, false}, Case{"middle, left", {480, 270}, false, true},
          Case{"right edge", {950, 270}, true, true}, Case{"left edge", {5, 270}, false, false},
          Case{"top", {480, 535}, true, false}, Case{"bottom", {480, 5}, true, false}}) {
        menu->ShowAt(at.point, at.preferRight);
        Frame();
        EXPECT_EQ(Arrow("RightArrow")->GetObject()->IsActive(), at.opensLeft) << at.name;
        EXPECT_EQ(Arrow("LeftArrow")->GetObject()->IsActive(), !at.opensLeft) << at.name;
        const Rect place = Place();
        if (at.opensLeft) {
            EXPECT_LE(place.Max().x, at.point.x) << at.name;
        } else {
            EXPECT_GE(place.Min().x, at.point.x) << at.name;
        }
        EXPECT_GE(place.Min().y, -0.01f) << at.name;
        EXPECT_LE(place.Max().y, 540.01f) << at.name;
        const Ref<RectTransform> arrow = Arrow(at.opensLeft ? "RightArrow" : "LeftArrow");
        EXPECT_NEAR(arrow->ScreenRect().Center().y, at.point.y, 1) << at.name;
    }
}

TEST_F(PopupMenuTest, AChoiceOrATouchOutsideClosesIt) {
    menu->Hide();
    EXPECT_EQ(story, "");  // it was not open
    menu->ShowAt({480, 270}, true);
    Frame();
    EXPECT_EQ(root->ChildCount(), 2);  // the blocker and the menu
    Tap({20, 20});
    EXPECT_FALSE(menu->IsShown());
    EXPECT_EQ(TakeClicks(), 0);
    menu->SetItemVisible(first, false);
    menu->ShowAt({480, 270}, true);
    Frame();
    const auto items = menu->GetObject()->FindAllInDescendants<PopupItemView>();
    ASSERT_EQ(items.size(), 2u);
    Tap(CenterOf(*items[0]));
    EXPECT_EQ(story, "hidden Second hidden ");
    EXPECT_EQ(TakeClicks(), 1);
    Frame();
    EXPECT_EQ(root->ChildCount(), 1);
    EXPECT_THROW(menu->SetItemVisible(std::make_shared<PopupMenuItem>("First"), true), OutOfRangeError);
    EXPECT_THROW(PopupMenuItem{std::nullopt}, ArgumentNullError);
}

TEST_F(PopupMenuTest, TheBackKeyClosesItBeforeAnythingBehindIt) {
    const auto close = Add<Image>("Close", {0, 0, 100, 100})->GetObject()->AddComponent<CloseButton>();
    close->SetAction([&] { story += "closed "; });
    menu->ShowAt({480, 270}, true);
    for (const char* const expected : {"hidden ", "hidden closed "}) {
        Input::Feed(Key::Escape, true);
        Frame();
        Input::Feed(Key::Escape, false);
        Frame(2);
        EXPECT_EQ(story, expected);
    }
}

TEST_F(PopupMenuTest, TheBackKeyFirstClosesWhateverCoversIt) {
    menu->ShowAt({480, 270}, true);
    const auto dialog = Add<Image>("Dialog", {0, 0, 1920, 1080})->GetObject()->AddComponent<CloseButton>();
    dialog->SetAction([&] { dialog->Hide(); });
    Input::Feed(Key::Escape, true);
    Frame();
    Input::Feed(Key::Escape, false);
    Frame(2);
    EXPECT_FALSE(dialog->IsShown());
    EXPECT_TRUE(menu->IsShown());
}

TEST_F(PopupMenuTest, ClosesWithItsScreen) {
    const auto tab = Add<Image>("Tab", {0, 0, 1920, 1080});
    const auto tabMenu = Copy(Assets::Load<PopupMenu>("UI/PopupMenu"), tab->GetTransform());
    tabMenu->ShowAt({480, 270}, true);
    Frame(2);
    EXPECT_TRUE(tabMenu->IsShown());
    tab->GetObject()->SetActive(false);
    Frame(2);
    EXPECT_FALSE(tabMenu->IsShown());
}

TEST_F(PopupMenuTest, ClosesWhenTheScreenIsResized) {
    menu->ShowAt({900, 270}, true);
    Frame(2);
    EXPECT_TRUE(menu->IsShown());
    SetScreen(720, 540);
    Frame(2);
    EXPECT_FALSE(menu->IsShown());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
