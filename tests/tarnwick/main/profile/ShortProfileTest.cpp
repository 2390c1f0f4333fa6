#include "tarnwick/main/profile/ShortProfileController.h"

#include "engine/data/Files.h"
#include "engine/system/FakePlatform.h"
#include "tarnwick/main/MenuFixture.h"

namespace Vornhelm::Tarnwick {
namespace {

using namespace Main::Profile;
using Main::Inventory::InventoryItemId;

/// The menu's profile panel, which shows the player.
class ShortProfileTest : public MenuTest {
  protected:
    ShortProfileTest() {
        PlatformServices::Current().picturePicker = picker;
        controller->Show(skerrow->GetLocalPlayer(), nullptr);
        Frame();
    }

    Ref<Transform> At(const std::string& path) { return FindDescendant(*controller, path); }
    std::string Read(const std::string& path) { return At(path)->GetObject()->GetComponent<Label>()->Text(); }
    void TapOn(const Ref<Transform>& place) { Tap(CenterOf(*place)); }
    std::shared_ptr<Texture> Avatar() {
        return At("Avatar")->GetObject()->GetComponent<RawImage>()->GetTexture().Shared();
    }

    const std::shared_ptr<FakePicturePicker> picker = std::make_shared<FakePicturePicker>();
    const Ref<ShortProfileController> controller = AddTemplate<ShortProfileController>("UI/ShortProfile");
};

TEST_F(ShortProfileTest, ShowsThePlayer) {
    EXPECT_EQ(Read("Name"), skerrow->GetLocalPlayer()->Name());
    EXPECT_EQ(Read("Name/Id"), std::to_string(account));
    EXPECT_TRUE(At("Badge")->GetObject()->GetComponent<Image>()->IsEnabled());
    EXPECT_FALSE(At("Level/Medal")->GetObject()->IsActive());

    store.Accounts().AddExperience(account, 3150);
    ASSERT_TRUE(RunUntil([&] { return Profile::ProfileManager::Instance()->GetLevel() == 1; }));
    for (const Servers::Item& item : store.Items().Of(account)) {
        store.Items().SetState(account, item.id, Servers::ItemState::Plain);
    }
    ASSERT_TRUE(RunUntil([&] {
        return Main::Inventory::InventoryManager::Instance()->GetEquippedBadgeId() == InventoryItemId::None;
    }));
    controller->Show(skerrow->GetLocalPlayer(), nullptr);
    EXPECT_EQ(Read("Level/Number") + Read("Level/Name"), "2Recruit II");
    EXPECT_EQ(Read("Level/Progress/Experience"), "150 / 3100");
    const float full = At("Level/Progress/Full")->AsRectangle()->Width();
    EXPECT_FLOAT_EQ(At("Level/Progress/Full/Bar")->AsRectangle()->Width(), full * 150 / 3100);
    EXPECT_FALSE(At("Badge")->GetObject()->GetComponent<Image>()->IsEnabled());
    EXPECT_THROW(controller->Show(nullptr, nullptr), ArgumentNullError);
}

TEST_F(ShortProfileTest, TheHighestLevelHasAMedalInPlaceOfABar) {
    for (const InventoryItemId medal :
         {InventoryItemId::MedalVeteran2018Bronze, InventoryItemId::MedalVeteran2018Silver}) {
        store.Accounts().AddExperience(account, 74'100);
        ASSERT_TRUE(RunUntil([&] { return Profile::ProfileManager::Instance()->IsMaxLevel(); }));
        controller->Show(skerrow->GetLocalPlayer(), nullptr);
        EXPECT_FALSE(At("Level/Progress")->GetObject()->IsActive());
        TapOn(At("Level/Medal"));
        EXPECT_TRUE(RunUntil([&] { return Read("Level/Number") == "1"; }));
        EXPECT_EQ(Main::Inventory::InventoryManager::Instance()->GetEquippedBadgeId(), medal);
        EXPECT_FALSE(At("Level/Medal")->GetObject()->IsActive());
        EXPECT_TRUE(At("Level/Progress")->GetObject()->IsActive());
        EXPECT_TRUE(RunUntil([&] { return OpenDialogs().empty(); }));
    }
}

TEST_F(ShortProfileTest, PlayersCanChangeTheirName) {
    const auto enter = [&](const std::string& name) {
        TapOn(At("Name"));
        const auto dialog = SceneObject::FindAnywhere<PlayerNameChangeDialog>();
        EXPECT_EQ(dialog->Text(), skerrow->GetLocalPlayer()->Name());
        dialog->SetText(name);
        Frame();
        TapOn(FindDescendant(*dialog, "Panel/Buttons/Ok"));
        EXPECT_FALSE(dialog->IsShown());
    };
    enter("Zoë <b>");  // the service does not allow it and says so
    ASSERT_TRUE(RunUntil([&] { return OpenDialogs().size() == 1 && OpenDialogs()[0]->Title() == "Error"; }));
    OpenDialogs()[0]->Hide();
    Frame();
    enter("");
    enter("Zoë");
    EXPECT_TRUE(RunUntil([&] { return Read("Name") == "Zoë"; }));
    EXPECT_EQ(store.Accounts().Find(account)->name, "Zoë");

    // Enter confirms the name.
    TapOn(At("Name/Id"));  // as if aimed at the pencil beside it
    TapOn(FindDescendant(*SceneObject::FindAnywhere<PlayerNameChangeDialog>(), "Panel/Name"));
    Input::FeedText("lander");
    Input::Feed(Key::Enter, true);
    EXPECT_TRUE(RunUntil([&] { return Read("Name") == "Zoëlander"; }));
}

TEST_F(ShortProfileTest, ReportsThatTheServiceIsUnavailable) {
    players = nullptr;
    skerrow->Close();
    TapOn(At("Name"));
    const auto dialog = SceneObject::FindAnywhere<PlayerNameChangeDialog>();
    dialog->SetText("Zoë");
    TapOn(FindDescendant(*dialog, "Panel/Buttons/Ok"));
    EXPECT_TRUE(RunUntil([&] { return !Journal::Errors().empty(); }));
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    Frame(2);
    ASSERT_EQ(OpenDialogs().size(), 1u);
    EXPECT_EQ(OpenDialogs()[0]->Title(), "Error");
}

TEST_F(ShortProfileTest, PlayersCanChangeTheirPicture) {
    const auto empty = Avatar();
    TapOn(At("Avatar"));
    TapOn(FindDescendant(*SceneObject::FindAnywhere<AvatarSelectDialog>(), "Panel/Buttons/Library"));
    TapOn(FindDescendant(*SceneObject::FindAnywhere<AvatarFromLibraryDialog>(), "Panel/Pictures/Avatar3"));
    ASSERT_TRUE(RunUntil([&] { return Avatar() != empty; }));
    EXPECT_EQ(Avatar()->Width(), 192);
    const std::string id = store.Accounts().Find(account)->avatar;
    EXPECT_TRUE(store.Accounts().Picture(id));
}

TEST_F(ShortProfileTest, APictureThatArrivesTooLateIsNotShown) {
    const auto player = [&](int side) {
        const auto changed = std::make_shared<Brannic::BackendPlayer>();
        changed->SetAvatarId(*store.Accounts().SetAvatar(account, EncodeJpeg(Picture(side, side))));
        return changed;
    };
    const auto old = player(10), current = player(20);
    Finish(skerrow->GetAvatarImage(current->AvatarId()));  // from now on it is on the device
    controller->Show(old, nullptr);
    controller->Show(current, nullptr);
    EXPECT_EQ(Avatar()->Width(), 20);
    Finish(skerrow->GetAvatarImage(old->AvatarId()));
    Frame();
    EXPECT_EQ(Avatar()->Width(), 20);
}

TEST_F(ShortProfileTest, AnAvatarThatIsNotAPictureIsNotShown) {
    const auto empty = Avatar();
    const auto player = std::make_shared<Brannic::BackendPlayer>();
    player->SetAvatarId(*store.Accounts().SetAvatar(account, Bytes{0xFF, 0xD8, 0xFF, 0}));  // a JPEG's start
    Finish(skerrow->GetAvatarImage(player->AvatarId()));
    for (const size_t errors : {1, 0}) {
        controller->Show(player, nullptr);
        EXPECT_EQ(Avatar(), empty);
        EXPECT_EQ(Journal::TakeErrors().size(), errors) << "the error was not recorded exactly once";
    }
}

// --- The dialogs on their own ---

class AvatarDialogTest : public UiTest {
  protected:
    AvatarDialogTest() {
        PlatformServices::Current().picturePicker = picker;
        Open();
    }

    void Open() {
        dialog->Show([this](const AssetRef<Texture>& picture) {
            answers += picture ? Format("{0}x{1} ", picture->Width(), picture->Height()) : "none ";
        });
        Frame();
    }
    void TapOn(const Component& component, const std::string& path) {
        Tap(CenterOf(*FindDescendant(component, path)));
    }
    void OpenLibrary() { TapOn(*dialog, "Panel/Buttons/Library"); }
    /// Lets the player choose a file on the device.
    void Pick(const std::optional<std::string>& path) {
        TapOn(*dialog, "Panel/Buttons/Gallery");
        picker->pending(path);
        Frame();
    }

    const std::shared_ptr<FakePicturePicker> picker = std::make_shared<FakePicturePicker>();
    const Ref<SceneObject> profile = AddTemplate<ShortProfileController>("UI/ShortProfile")->GetObject();
    const Ref<AvatarSelectDialog> dialog = profile->FindInDescendants<AvatarSelectDialog>(true);
    const Ref<AvatarFromLibraryDialog> library = profile->FindInDescendants<AvatarFromLibraryDialog>(true);
    std::string answers;
};

TEST_F(AvatarDialogTest, ChoosingFromTheLibraryReturnsOnePicture) {
    OpenLibrary();
    EXPECT_FALSE(dialog->IsShown());  // one at a time
    TapOn(*library, "Panel/Pictures/Avatar1");
    EXPECT_EQ(answers, "192x192 ");
    EXPECT_FALSE(dialog->IsShown() || library->IsShown());

    // The second time, nothing is left over from the first.
    Open();
    OpenLibrary();
    TapOn(*library, "Panel/Pictures/Avatar8");
    EXPECT_EQ(answers, "192x192 192x192 ");
}

TEST_F(AvatarDialogTest, ClosingReturnsNoPicture) {
    TapOn(*dialog, "Panel/Close");
    EXPECT_EQ(answers, "none ");
    Open();
    OpenLibrary();
    TapOn(*library, "Panel/Close");
    EXPECT_EQ(answers, "none none ");
    EXPECT_FALSE(dialog->IsShown() || library->IsShown());
    EXPECT_THROW(dialog->Show(nullptr), ArgumentNullError);
}

TEST_F(AvatarDialogTest, ChoosingAFileReturnsItsPicture) {
    Pick(std::nullopt);
    EXPECT_TRUE(dialog->IsShown());

    // A file that is not a picture.
    Pick("assets/Palette.yaml");
    ASSERT_EQ(OpenDialogs().size(), 1u);
    OpenDialogs()[0]->Hide();
    Frame();
    EXPECT_TRUE(dialog->IsShown());
    EXPECT_EQ(answers, "");

    Pick("assets/Pictures/Backgrounds/Menu.jpg");
    EXPECT_EQ(answers, "192x192 ");
    EXPECT_FALSE(dialog->IsShown());
}

TEST_F(AvatarDialogTest, LargePhotosAreSmoothed) {
    Picture fine(1600, 1600);  // alternating between black and white
    for (size_t i = 0; i < fine.pixels.size(); i++) {
        const size_t pixel = i / 4;
        fine.pixels[i] = i % 4 == 3 || (pixel % 1600 + pixel / 1600) % 2 ? 255 : 0;
    }
    const std::string path = std::filesystem::temp_directory_path() / (NewGuid() + ".png");
    WritePictureFile(path, fine);
    AssetRef<Texture> made;
    dialog->Show([&](const AssetRef<Texture>& picture) { made = picture; });
    Pick(path);
    std::filesystem::remove(path);
    ASSERT_TRUE(made);
    for (const Color& pixel : made->GetPixels()) ASSERT_NEAR(pixel.r, 0.5f, 0.01f);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
