#include "tarnwick/main/lobby/LevelSelectDialog.h"

#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Main::Lobby {
namespace {

class LevelSelectDialogTest : public UiTest {
  protected:
    using Names = LevelSelectDialog::Names;

    void Open(const Names& selected) {
        dialog->ShowLevels(levels, selected, [this](const Names& names) { applied.push_back(names); });
        Frame(2);
    }
    void TapOn(const std::string& path) { Tap(CenterOf(*FindDescendant(*dialog, path))); }
    void TapOnLevel(int index) {  // the template comes first
        Tap(CenterOf(*FindDescendant(*dialog, "Safe/Levels/Content")->Child(index + 1)));
    }

    const std::vector<Level::LevelRef> levels = Level::LevelCatalog::FindByNames({"Harbor", "Quarry"});
    const Ref<LevelSelectDialog> dialog = AddTemplate<LevelSelectDialog>("UI/LevelSelectDialog");
    std::vector<Names> applied;
};

TEST_F(LevelSelectDialogTest, ReturnsTheSelectedLevelsWhenApplied) {
    dialog->Hide();
    Open({"Quarry", "Sunken"});
    TakePicture("Levels");
    EXPECT_THROW(Open({}), InvalidOperationError);
    TapOnLevel(0);
    TapOnLevel(1);
    TapOn("Safe/Apply");
    EXPECT_EQ(applied, (std::vector<Names>{{"Harbor", "Sunken"}}));  // an unknown level stays selected
    EXPECT_FALSE(dialog->IsShown());

    Open({"Quarry"});
    TapOnLevel(0);
    TapOn("Safe/Close");
    EXPECT_FALSE(dialog->IsShown());
    Open({});
    TapOn("Safe/Apply");
    ASSERT_EQ(applied.size(), 2u);  // closing the dialog applied nothing and left nothing selected
    EXPECT_EQ(applied[1], Names{});
}

TEST_F(LevelSelectDialogTest, PutsThreeLevelsInOneRow) {
    const auto layout = FindDescendant(*dialog, "Safe/Levels/Content")->GetComponent<GridLayoutGroup>();
    const auto ignore = [](const Names&) {};
    dialog->ShowLevels({levels[0], levels[1], levels[0]}, {}, ignore);
    EXPECT_EQ(layout->Columns(), 3);
    TakePicture("ThreeLevels");
    dialog->Hide();
    dialog->ShowLevels(levels, {}, ignore);
    EXPECT_EQ(layout->Columns(), 2);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Lobby
