#include "UiFixture.h"
#include "engine/canvas/CanvasGroup.h"
#include "tarnwick/ui/TabBar.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick {
namespace {

std::string story;

/// Records its calls.
template <class T>
class TalkingTab : public TabController<T> {
  public:
    int badges = 0;
    bool isBroken = false;
    std::optional<bool> answer = true;  // nullopt to answer later
    Action<bool> question;

    int BadgeCount() const override { return badges; }
    void SetBadges(int count) {
        badges = count;
        this->RaiseBadgeCountChanged();
    }
    void RequestClose(Action<bool> reply) override {
        story += "ask" + this->Name() + " ";
        question = reply;
        if (answer) reply(*answer);
    }

  protected:
    void OnOpen() override { Record("open"); }
    void OnClose() override { Record("close"); }

  private:
    void Record(const char* what) {
        if (isBroken) throw Error("broken");
        story += what + this->Name() + " ";
    }
};

class Home : public TalkingTab<Home> {
    REFLECTED(Home, TalkingTab<Home>)
};
FIELDS(Home)
class Shop : public TalkingTab<Shop> {
    REFLECTED(Shop, TalkingTab<Shop>)
};
FIELDS(Shop)
class Over : public TalkingTab<Over> {
    REFLECTED(Over, TalkingTab<Over>)
  public:
    bool IsOverlay() const override { return true; }
};
FIELDS(Over)

class SilentButton : public TabButton {
    REFLECTED(SilentButton, TabButton)
  public:
    bool isSelected = true;
    int badges = -1;
    void SetSelected(bool selected) override { isSelected = selected; }
    void SetBadgeCount(int count) override { badges = count; }
    Ref<Engine::Button> Button() const override { return GetComponent<Engine::Button>(); }
};
FIELDS(SilentButton)

class TabTest : public UiTest {
  protected:
    template <class T>
    Ref<T> AddTab(const char* name, float left, Ref<SilentButton>& button) {
        const Rect place{left, 0, 100, 100};
        const Ref<T> tab = Add<T>(name, place);
        const Ref<SceneObject> object = Add<Image>("Button", place)->GetObject();
        object->AddComponent<Button>();
        button = object->AddComponent<SilentButton>();
        bar->AddTab(button, tab);
        return tab;
    }

    TabTest() {
        story.clear();
        home = AddTab<Home>("Home", 0, homeButton);
        shop = AddTab<Shop>("Shop", 200, shopButton);
        over = AddTab<Over>("Over", 400, overButton);
    }

    Ref<TabBar> bar = Add<TabBar>("Bar", {0, 0, 0, 0});
    Ref<SilentButton> homeButton, shopButton, overButton;
    Ref<Home> home;
    Ref<Shop> shop;
    Ref<Over> over;
};

TEST_F(TabTest, TheCurrentTabIsAskedBeforeAnotherOpens) {
    EXPECT_FALSE(home->GetObject()->IsActiveSelf());
    EXPECT_FALSE(homeButton->isSelected);
    bar->SelectTab(home);
    bar->SelectTab(home);
    home->answer = false;
    Tap({120, 20});  // the shop's button
    EXPECT_EQ(bar->CurrentTab(), home);
    home->answer = true;
    Tap({120, 20});
    EXPECT_EQ(story, "openHome askHome askHome closeHome openShop ");
    EXPECT_EQ(bar->CurrentTab(), shop);
    EXPECT_TRUE(shopButton->isSelected && !homeButton->isSelected);
    EXPECT_TRUE(shop->GetObject()->IsActiveSelf() && !home->GetObject()->IsActiveSelf());
}

TEST_F(TabTest, ATabThatFailsToOpenOrCloseCanBeLeft) {
    home->isBroken = true;
    Tap({20, 20});
    EXPECT_EQ(bar->CurrentTab(), home);
    Tap({120, 20});
    EXPECT_EQ(bar->CurrentTab(), shop);
    EXPECT_FALSE(home->GetObject()->IsActiveSelf());
    EXPECT_EQ(Journal::TakeErrors().size(), 2u);
}

TEST_F(TabTest, AnAnswerMayComeLate) {
    bar->SelectTab(home);
    home->answer = std::nullopt;
    bar->SelectTab(shop);
    EXPECT_TRUE(home->IsOpened() && !shop->IsOpened());
    bar->CloseCurrentTab();
    home->question(true);  // nothing is left to close
    EXPECT_EQ(bar->CurrentTab(), shop);
    EXPECT_EQ(story, "openHome askHome closeHome openShop ");
}

TEST_F(TabTest, AnOverlayHidesWhatIsBehindItAndLeavesItOpen) {
    const auto behind = canvas->GetObject()->AddComponent<CanvasGroup>();
    over->Init();  // finds the group that was just added
    behind->SetAlpha(0.5f);
    bar->SelectTab(home);
    bar->SelectTab(over);
    EXPECT_EQ(bar->CurrentTab(), home);
    EXPECT_FALSE(overButton->isSelected);
    EXPECT_EQ(behind->Alpha(), 0);
    EXPECT_EQ(over->GetComponent<CanvasGroup>()->Alpha(), 1);
    over->Close();
    EXPECT_EQ(behind->Alpha(), 1);
    EXPECT_EQ(story, "openHome openOver closeOver ");
}

TEST_F(TabTest, ButtonsShowTheNumberOfNewThings) {
    EXPECT_EQ(homeButton->badges, 0);
    home->SetBadges(3);
    EXPECT_EQ(homeButton->badges, 3);

    const auto button = Add<SimpleTabButton>("Stock", {0, 0, 10, 10});  // all of its parts are missing
    button->SetSelected(true);
    button->SetBadgeCount(2);
    EXPECT_THROW(button->Button(), MissingComponentError);
}

TEST_F(TabTest, ADestroyedTabClosesAndHasNoInstance) {
    int changes = 0;
    shop->AddOpenedChangedHandler([&](bool) { changes++; });
    shop->Open();
    Destroy(shop->GetObject());
    Destroy(home->GetObject());
    Frame();
    EXPECT_EQ(story, "openShop closeShop ");
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(Shop::Instance());
    Add<Shop>("Second", {0, 0, 1, 1})->Open();
    EXPECT_EQ(story, "openShop closeShop ");
}

TEST_F(TabTest, MissingAndUnknownTabsAreRejected) {
    EXPECT_THROW(bar->AddTab(nullptr, home), ArgumentNullError);
    EXPECT_THROW(bar->AddTab(homeButton, nullptr), ArgumentNullError);
    EXPECT_THROW(bar->SelectTab(nullptr), ArgumentNullError);
    EXPECT_THROW(bar->SelectTab(Add<Shop>("Stranger", {0, 0, 1, 1})), KeyNotFoundError);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
