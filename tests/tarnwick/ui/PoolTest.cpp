#include "UiFixture.h"
#include "tarnwick/ui/TimedList.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick {
namespace {

class PoolTest : public UiTest {
  protected:
    /// Returns the sibling indices of the visible views. The original has 0.
    std::string Shown() const {
        std::string text;
        for (const Ref<Transform>& child : box->Children()) {
            if (child->GetObject()->IsActiveSelf()) text += Engine::ToText(child->SiblingIndex());
        }
        return text;
    }
    Ref<RectTransform> box = AddRectangle("Box", {0, 0, 1, 1});
    Ref<View> original = Add<View>("Line", {0, 0, 1, 1}, box);
};

TEST_F(PoolTest, ViewsAreTakenAllAtOnceOrOneByOne) {
    ViewPool<View> pool(original, 5);
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(pool.Take(3).size(), 3u);
    EXPECT_EQ(Shown(), "123");
    EXPECT_THROW(pool.Take(6), IndexOutOfRangeError);
    EXPECT_EQ(pool.Next(), pool.Active()[0]);
    pool.Rewind();
    pool.Next();
    pool.Next();
    pool.HideRest();
    EXPECT_EQ(Shown(), "12");
    while (pool.HasNext()) pool.Next();
    EXPECT_THROW(pool.Next(), IndexOutOfRangeError);
    pool.Clear();
    EXPECT_EQ(Shown(), "");
    EXPECT_THROW(ViewPool<View>(nullptr, 1), ArgumentNullError);
}

TEST_F(PoolTest, LinesDisappearOneAfterTheOther) {
    TimedList<View> list(3, original, 5, canvas);
    int emptied = 0;
    list.Emptied().Add([&] { emptied++; });
    std::vector<Ref<View>> lines;
    for (int i = 0; i < 3; i++) {
        lines.push_back(list.Add());
        Frame(10, 0.1f);
    }
    EXPECT_EQ(Shown(), "123");  // after 3 s
    Frame(21, 0.1f);
    EXPECT_FALSE(lines[0]->IsShown());
    EXPECT_TRUE(lines[1]->IsShown());
    Frame(10, 0.1f);
    EXPECT_FALSE(lines[1]->IsShown());
    EXPECT_EQ(emptied, 0);
    Frame(11, 0.1f);
    EXPECT_EQ(Shown(), "");
    EXPECT_EQ(emptied, 1);
    list.Add();
    Frame(52, 0.1f);
    EXPECT_EQ(emptied, 2);
}

TEST_F(PoolTest, LinesStillDisappearAfterTheirOwnerWasDeactivated) {
    TimedList<View> list(3, original, 5, original);
    original->GetObject()->SetActive(true);
    list.Add();
    original->GetObject()->SetActive(false);
    Frame();
    original->GetObject()->SetActive(true);
    Frame(60, 0.1f);
    const Ref<View> line = list.Add();
    Frame(52, 0.1f);
    EXPECT_FALSE(line->IsShown());
}

TEST_F(PoolTest, AFullListReusesItsOldestLine) {
    TimedList<View> list(3, original, 5, canvas);
    const Ref<View> oldest = list.Add();
    list.Add();
    list.Add();
    EXPECT_EQ(list.Add(), oldest);
    EXPECT_EQ(oldest->GetTransform()->SiblingIndex(), 3);
    EXPECT_EQ(Shown(), "123");
    EXPECT_THROW(TimedList<View>(3, nullptr, 5, canvas), ArgumentNullError);
    EXPECT_THROW(TimedList<View>(3, original, 5, nullptr), ArgumentNullError);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
