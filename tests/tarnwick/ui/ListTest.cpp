#include "UiFixture.h"
#include "tarnwick/ui/PagingScrollView.h"

namespace Vornhelm::Tarnwick {
namespace {

class Row : public View {
    REFLECTED(Row, View)
  public:
    int shown = -1;
    static inline int alive = 0;
    Row() { alive++; }
    ~Row() override { alive--; }
};
FIELDS(Row)

/// Records its calls.
template <class Base>
class Talking : public Base {
  public:
    int bindings = 0;
    std::string story;
    using Slot = typename Base::RowSlot;

  protected:
    void BindRow(Slot& slot) override {
        slot.View->shown = slot.Model;
        bindings++;
        if (slot.IsSelected) story += Format("again{0} ", slot.Model);
    }
    void OnRowSelected(Slot& slot, const PointerEvent* event) override {
        story += Format(event ? "tap{0} " : "select{0} ", slot.Model);
    }
    void OnRowDeselected(Slot& slot) override { story += Format("leave{0} ", slot.Model); }
};

using NumberList = Talking<ScrollView<Row, int>>;
class Numbers : public NumberList {
    REFLECTED(Numbers, NumberList)
};
FIELDS(Numbers)

using PagedList = Talking<PagingScrollView<Row, int>>;
class Pages : public PagedList {
    REFLECTED(Pages, PagedList)
};
FIELDS(Pages)

/// Answers when the test tells it to.
class Source : public Component, public PageSource<int> {
    REFLECTED(Source, Component)
  public:
    std::string asked;
    Action<const std::vector<int>&> loaded;
    Failed failed;
    void GetCount(Action<int>, Failed) override {}
    void GetPage(int page, int pageSize, Action<const std::vector<int>&> whenLoaded,
                 Failed whenFailed) override {
        asked += Format("{0}x{1} ", page, pageSize);
        loaded = std::move(whenLoaded);
        failed = std::move(whenFailed);
    }
};
FIELDS(Source)

std::vector<int> Count(int from, int count) {
    std::vector<int> numbers;
    for (int i = 0; i < count; i++) numbers.push_back(from + i);
    return numbers;
}

/// Lists whose rows are 90 units high and 10 apart, in an area of ten rows, with a pool of 13.
class ListTest : public UiTest {
  protected:
    template <class List>
    Ref<List> MakeList() {
        const Ref<ScrollArea> area = Add<ScrollArea>("List", {0, 0, 400, 1000});
        const Ref<SceneObject> object = area->GetObject();
        object->SetActive(false);
        content = AddRectangle("Content", {0, 0, 400, 0}, &RectangleOf(*area));
        content->SetDock(Dock::TopRow);
        const auto layout = content->GetObject()->AddComponent<VerticalLayoutGroup>();
        layout->SetSpacing(10);
        layout->SetFitsHeight(true);
        area->SetContent(content);

        const auto row = Add<Image>("Row", {0, 0, 400, 90}, content)->GetObject()->AddComponent<Row>();
        const auto empty = Add<TextView>("Empty", {0, 0, 400, 90});
        SetField(empty, "_label", Add<Label>("Label", {0, 0, 400, 90}, &RectangleOf(*empty)));

        const Ref<List> list = object->AddComponent<List>();
        SetField(list, "_poolSize", 13);
        SetField(list, "_rowTemplate", row);
        SetField(list, "_emptyView", empty);
        return list;
    }
    Ref<Numbers> MakeNumbers() {
        const auto list = MakeList<Numbers>();
        list->GetObject()->SetActive(true);
        return list;
    }

    /// Scrolls until this row is at the top.
    void ScrollTo(float rows) {
        content->SetAnchoredPosition({content->AnchoredPosition().x, rows * 100});
        Frame();
    }
    template <class List>
    static std::string Shown(const Ref<List>& list) {
        std::string text;
        for (const auto& slot : list->GetRows()) {
            if (slot.View->IsShown()) text += Format("{0} ", slot.View->shown);
        }
        return text;
    }
    /// Expects each visible row to show the model that belongs in its place.
    template <class List>
    void CheckPlaces(const Ref<List>& list) {
        for (const auto& slot : list->GetRows()) {
            if (!slot.View->IsShown()) continue;
            EXPECT_EQ(slot.View->shown, slot.Index);
            const Rect place = RectangleOf(*slot.View).ScreenRect();
            const float above = content->ScreenRect().Max().y - place.Max().y;
            // The upper spacer adds a gap of its own.
            EXPECT_NEAR(above * 2, float(slot.Index) * 100 + 10, 1) << slot.Index;
        }
    }

    Ref<RectTransform> content;
};

TEST_F(ListTest, ScrollingTenThousandRowsCreatesAndDestroysNoObjects) {
    const auto list = MakeNumbers();
    list->SetItems(Count(0, 10'000));
    Frame();
    const auto count = [&] { return canvas->GetObject()->FindAllInDescendants<Transform>(true); };
    const std::vector<Ref<Transform>> objects = count();
    EXPECT_EQ(Row::alive, 14);  // the pool and its template

    for (int i = 0; i < 300; i++) {  // in small steps, then in large jumps
        ScrollTo(i < 200 ? float(i) * 0.7f : float(i - 200) * 97);
        if (i % 20 == 0) CheckPlaces(list);
    }
    ScrollTo(9'990);
    CheckPlaces(list);
    EXPECT_EQ(Shown(list), "9988 9989 9990 9991 9992 9993 9994 9995 9996 9997 9998 9999 ");
    for (float at = 9'990; at > 9'900; at -= 1.3f) ScrollTo(at);
    CheckPlaces(list);
    ScrollTo(0);
    CheckPlaces(list);
    EXPECT_EQ(Shown(list), "0 1 2 3 4 5 6 7 8 9 10 11 12 ");
    auto after = count();
    for (auto* const found : {&after})
        std::sort(found->begin(), found->end(),
                  [](auto& a, auto& b) { return a.Id().Value() < b.Id().Value(); });
    auto before = objects;
    std::sort(before.begin(), before.end(), [](auto& a, auto& b) { return a.Id().Value() < b.Id().Value(); });
    EXPECT_EQ(before, after);
    EXPECT_EQ(Row::alive, 14);
}

TEST_F(ListTest, RowsMoveOnlyAfterThreeHavePassed) {
    const auto list = MakeNumbers();
    list->SetItems(Count(0, 50));
    Frame();
    list->bindings = 0;
    ScrollTo(2.9f);
    EXPECT_EQ(list->bindings, 0);
    ScrollTo(3);
    EXPECT_EQ(list->bindings, 1);
    EXPECT_EQ(Shown(list), "1 2 3 4 5 6 7 8 9 10 11 12 13 ");
    ScrollTo(30);
    EXPECT_EQ(list->bindings, 14);
}

TEST_F(ListTest, KeepsTheScrollPositionIfPossible) {
    const auto list = MakeNumbers();
    list->SetItems(Count(0, 50));
    Frame();
    ScrollTo(20);
    list->SetItemsKeepPosition(Count(100, 30));
    EXPECT_EQ(Shown(list), "118 119 120 121 122 123 124 125 126 127 128 129 ");
    list->AppendItems({7});
    EXPECT_EQ(Shown(list), "118 119 120 121 122 123 124 125 126 127 128 129 7 ");
    list->SetItemsKeepPosition(Count(0, 18));
    Frame();
    EXPECT_EQ(Shown(list), "0 1 2 3 4 5 6 7 8 9 10 11 12 ");
    list->ReplaceRange({50, 51}, 2, 100);
    EXPECT_EQ(Shown(list), "0 1 50 51 ");
    EXPECT_THROW(list->ReplaceRange({}, 5, 0), ArgumentError);
}

TEST_F(ListTest, OnlyOneModelIsSelected) {
    const auto list = MakeNumbers();
    list->SetItems(Count(0, 50));
    Frame();
    list->SetItemSelected([&](int model) { list->story += Format("+{0} ", model); });
    list->SetItemDeselected([&](int model) { list->story += Format("-{0} ", model); });
    Tap({20, 480});  // 40 units below the upper edge
    EXPECT_EQ(TakeClicks(), 1);
    list->SelectIndex(3);
    list->SelectIndex(40);  // no row shows it
    EXPECT_EQ(list->story, "tap0 +0 leave0 -0 select3 +3 ");
    EXPECT_EQ(list->SelectedRow()->Model, 3);

    list->story.clear();
    ScrollTo(20);
    EXPECT_EQ(list->SelectedRow(), nullptr);
    EXPECT_EQ(list->SelectedIndex(), 3);
    ScrollTo(0);
    EXPECT_EQ(list->story, "again3 ");
    list->SetItems(Count(0, 5));
    EXPECT_EQ(list->story, "again3 leave3 ");
    EXPECT_EQ(list->SelectedIndex(), -1);

    list->SetItemsKeepPosition(Count(0, 50), 30);  // no row shows it
    Frame();
    ScrollTo(25);
    EXPECT_EQ(list->story, "again3 leave3 again30 ");
}

TEST_F(ListTest, SelectingAModelMayEmptyTheList) {
    const auto list = MakeNumbers();
    list->SetItems(Count(5, 5));
    int chosen = 0;
    list->SetItemSelected([&](const int& model) {
        list->SetItems({});
        chosen = model;
    });
    list->SelectIndex(2);
    EXPECT_EQ(chosen, 7);
}

TEST_F(ListTest, ShowsATextWhenItIsEmpty) {
    const auto list = MakeNumbers();
    EXPECT_EQ(list->EmptyView()->Text(), "Nothing here yet");
    Localization::SetLanguage("Spanish");
    EXPECT_EQ(list->EmptyView()->Text(), "Aquí no hay nada todavía");
    list->SetEmptyText("No friends");
    list->SetItems({1});
    EXPECT_FALSE(list->EmptyView()->IsShown());
    list->SetItems({});
    EXPECT_TRUE(list->EmptyView()->IsShown());
    EXPECT_EQ(list->EmptyView()->Text(), "No friends");
}

TEST_F(ListTest, RefreshesOnlyVisibleRows) {
    const auto list = MakeNumbers();
    list->SetItems(Count(0, 50));
    list->bindings = 0;
    list->RefreshItem(40);
    EXPECT_EQ(list->bindings, 0);
    list->RefreshItem(4);
    EXPECT_EQ(list->bindings, 1);
}

TEST_F(ListTest, FillsAWindowThatHasBecomeTaller) {
    const auto list = MakeNumbers();
    list->SetItems(Count(0, 16));
    RectangleOf(*list).SetHeight(1600);  // nothing is left to scroll
    Frame();
    EXPECT_TRUE(Shown(list).ends_with(" 14 15 "));
}

class PagesTest : public ListTest {
  protected:
    PagesTest() {
        list = MakeList<Pages>();
        progress = AddRectangle("Progress", {0, 0, 10, 10})->GetObject();
        error = AddRectangle("Error", {0, 0, 10, 10})->GetObject();
        error->SetActive(false);
        retry = Add<Button>("Retry", {0, 0, 10, 10});
        SetField(list, "_progressIndicator", progress);
        SetField(list, "_errorView", error);
        SetField(list, "_retryButton", retry);
        source = Add<Source>("Source", {0, 0, 0, 0});
        list->SetSource(source, 20);
        list->GetObject()->SetActive(true);
    }
    Ref<Pages> list;
    Ref<SceneObject> progress, error;
    Ref<Button> retry;
    Ref<Source> source;
};

TEST_F(PagesTest, TheNextPageLoadsBeforeTheEndIsVisible) {
    list->Reload();
    EXPECT_TRUE(progress->IsActiveSelf());
    EXPECT_FALSE(list->EmptyView()->IsShown());
    source->loaded(Count(0, 20));
    EXPECT_FALSE(progress->IsActiveSelf());
    Frame();
    ScrollTo(5);
    EXPECT_EQ(source->asked, "0x20 ");
    ScrollTo(9);
    ScrollTo(10);  // one request at a time
    EXPECT_EQ(source->asked, "0x20 1x20 ");
    source->loaded(Count(20, 7));  // a short page is the last
    Frame();
    ScrollTo(16);
    ScrollTo(17);
    EXPECT_EQ(source->asked, "0x20 1x20 ");
    EXPECT_EQ(Shown(list), "15 16 17 18 19 20 21 22 23 24 25 26 ");
}

TEST_F(PagesTest, ATallerAreaIsFilled) {  // as in a tall, narrow window
    RectangleOf(*list).SetHeight(2500);
    list->Reload();
    source->loaded(Count(0, 20));
    EXPECT_EQ(source->asked, "0x20 1x20 ") << "the next page was not requested";
    source->loaded(Count(20, 15));
    Frame();
    ScrollTo(10);
    CheckPlaces(list);
    EXPECT_TRUE(Shown(list).ends_with(" 33 34 "));
}

TEST_F(PagesTest, IsNotShownAsEmptyWhileItIsLoading) {
    list->Reload();
    RectangleOf(*list).SetHeight(2500);
    Frame();
    EXPECT_FALSE(list->EmptyView()->IsShown());
}

TEST_F(PagesTest, AFailedPageCanBeRequestedAgain) {
    list->Reload();
    source->failed(OperationCancelledError("").ToPointer());
    EXPECT_FALSE(error->IsActiveSelf());
    list->Reload();
    source->failed(Error("no connection").ToPointer());
    EXPECT_TRUE(error->IsActiveSelf());
    EXPECT_FALSE(progress->IsActiveSelf());
    retry->Clicked().Raise();
    EXPECT_FALSE(error->IsActiveSelf());
    EXPECT_EQ(source->asked, "0x20 0x20 0x20 ");
    source->loaded({});
    EXPECT_TRUE(list->EmptyView()->IsShown());
}

TEST_F(PagesTest, AnAnswerFromBeforeAReloadIsIgnored) {
    list->Reload();
    const auto early = source->loaded;
    list->Reload();
    early({1, 2, 3});
    EXPECT_EQ(Shown(list), "");
    source->loaded({4});
    EXPECT_EQ(Shown(list), "4 ");

    list->SetLoadingEnabled(false);
    list->Reload();
    EXPECT_EQ(source->asked, "0x20 0x20 ");
    EXPECT_TRUE(list->EmptyView()->IsShown());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
