#include "engine/drawing/Camera.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/SocialFixture.h"
#include "tarnwick/main/inventory/MedalsController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {
namespace {

class MedalsTest : public SocialTest {
  protected:
    MedalsTest() {
        for (int id = 100; id < 105; id++) {
            SkerrInventory::AddDefinition(Format("{0};{1};0;;Assistance", id, id - 98));
        }
        SkerrInventory::AddDefinition("108;6;0;;Veteran2018");
        InventoryManager::InitializeInstance();
        Scene::LoadAdditive("Medals");
        EXPECT_TRUE(RunUntil([] { return Scene::IsLoaded("Medals"); }));
        screen = ComponentExtensions::GetRequiredComponentInScene<MedalsController>("Medals");
        screen->Init();
    }
    void OpenWith(const std::vector<int>& medals) {
        JsonList items;
        for (const int id : medals) items.push_back(Format("{0};{0};0", id));
        JsonMap inventory{{"list", std::move(items)}, {"currencies", JsonList{0, 0}}};
        service->Profile().SetAll(JsonMap{{"inventory", std::move(inventory)}});
        if (screen->IsOpened()) screen->Close();
        screen->Open();
        Frame(2);
    }
    Ref<SceneObject> Part(const std::string& path) {
        return FindDescendant(*screen, "Screen/Safe/" + path)->GetObject();
    }

    /// Returns a character for each medal on the ladder: "o" if it is owned, "-" if it is locked, "." for the
    /// next one. The selected one, whose model is on the stage, is in brackets.
    std::string Ladder() {
        std::string text;
        const Ref<Transform> stage = SceneObject::FindAnywhere<Camera>()->GetTransform()->Parent();
        for (const char* const name : {"Bronze", "Silver", "Gold", "Platinum", "Brilliant"}) {
            const std::string path = std::string("Ladder/") + name;
            const bool isOwned = Part(path + "/Medal")->GetComponent<Image>()->GetColor() == Color::White;
            const char* const state = isOwned ? "o" : Part(path + "/Lock")->IsActive() ? "-" : ".";
            const bool isShown = stage->FindChild(name)->GetObject()->IsActive();
            text += isShown ? Format("[{0}]", state) : state;
        }
        return text;
    }
    /// Returns the remark on the selected medal.
    std::string Remark() {
        if (Part("Owned")->IsActive()) return "owned";
        return Part("Unavailable")->IsActive() ? Part("Unavailable")->GetComponent<Label>()->Text() : "";
    }

    Ref<MedalsController> screen;
};

TEST_F(MedalsTest, AMedalIncludesThoseBelowIt) {
    struct Case {
        std::vector<int> medals;
        const char* ladder;
        const char* remark;
    };
    for (const Case& one : {Case{{}, "[.]----", ""}, Case{{108}, "[.]----", ""}, Case{{100}, "o[.]---", ""},
                            Case{{103, 100}, "oooo[.]", ""}, Case{{104}, "oooo[o]", "owned"}}) {
        OpenWith(one.medals);
        EXPECT_EQ(Ladder(), one.ladder);
        EXPECT_EQ(Remark(), one.remark) << one.ladder;
    }
}

TEST_F(MedalsTest, ShowsWhichMedalComesBeforeTheSelectedOne) {
    OpenWith({101});
    TakePicture("MedalsNext");
    Tap(CenterOf(*Part("Ladder/Brilliant")->GetTransform()));
    EXPECT_EQ(Ladder(), "oo.-[-]");
    EXPECT_EQ(Remark(), "Get the Platinum medal first");
    TakePicture("MedalsLocked");
    Tap(CenterOf(*Part("Ladder/Bronze")->GetTransform()));
    EXPECT_EQ(Ladder(), "[o]o.--");
    EXPECT_EQ(Remark(), "owned");
    TakePicture("MedalsOwned");

    Tap(CenterOf(*Part("Close")->GetTransform()));
    EXPECT_FALSE(screen->IsOpened());
    EXPECT_FALSE(Camera::Main());  // nothing is drawn behind the menu
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Inventory
