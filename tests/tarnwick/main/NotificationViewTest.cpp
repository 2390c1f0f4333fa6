#include "tarnwick/main/NotificationView.h"

#include "SocialFixture.h"
#include "tarnwick/core/Preferences.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

class NotificationTest : public SocialTest {
  protected:
    std::string Text(const char* path) const {
        return view->GetTransform()->FindChild(path)->GetComponent<Label>()->Text();
    }
    Vector2 Place(const char* path) const {
        return view->GetTransform()->FindChild(path)->AsRectangle()->ScreenRect().Center();
    }

    Ref<NotificationView> view = AddTemplate<NotificationView>("UI/Notification");
    Skerrow::UserRef ann = Skerrow::ParsePlayerRecord("1;p7;Ann;;;");
};

TEST_F(NotificationTest, ANewNotificationRestartsTheTimer) {
    view->ShowMessage(ann, "<b>hi</b>");
    EXPECT_EQ(Text("Name"), "Ann");
    EXPECT_EQ(Text("Text"), "<b>hi</b>");
    TakePicture("Notification");
    Frame(6, 0.5f);
    view->ShowFriendRequest(ann);
    EXPECT_EQ(Text("Text"), "Wants to be your friend");
    Frame(6, 0.5f);  // the first one's time is over
    EXPECT_TRUE(view->IsShown());
    Frame(3, 0.5f);
    EXPECT_FALSE(view->IsShown());
}

TEST_F(NotificationTest, OnlyTheOpenButtonRunsTheClickAction) {
    int clicks = 0;
    view->SetClickAction([&] { clicks++; });
    view->ShowMessage(ann, "hi");
    Frame();
    Tap(Place("Close"));
    EXPECT_FALSE(view->IsShown());
    EXPECT_EQ(clicks, 0);
    view->ShowMessage(ann, "hi");
    Frame();
    Tap(Place("Open"));
    EXPECT_FALSE(view->IsShown());
    EXPECT_EQ(clicks, 1);
}

TEST_F(NotificationTest, RejectsOversizedPictures) {
    const auto show = [&](const std::string& id) {
        view->ShowMessage(Skerrow::ParsePlayerRecord("1;p7;Ann;" + id + ";;"), "hi");
        Frame(2);
        return FindDescendant(*view, "Avatar")->GetObject()->FindInDescendants<RawImage>()->GetTexture();
    };
    const auto showPicture = [&](const std::string& id, int side) {
        Preferences().Set(id, ToBase64(EncodeJpeg(Picture(side, side))));
        return show(id);
    };
    const auto nobody = show("");
    EXPECT_EQ(showPicture("av0000000000000001", 192)->Width(), 192);
    EXPECT_EQ(showPicture("av0000000000000002", 2048), nobody);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
