#include "engine/system/Device.h"
#include "engine/system/FakePlatform.h"
#include "tarnwick/account/AccountManager.h"
#include "tarnwick/account/PhoneCredentialProviders.h"
#include "tarnwick/account/TokenCredentialProvider.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Main::Account {
namespace {

/// The account manager with its views, as in the menu. Google and Game Center answer when the test lets them.
class AccountManagerTest : public UiTest {
  protected:
    AccountManagerTest() {
        PlatformServices::Current().googleSignIn = google;
        PlatformServices::Current().gameCenter = gameCenter;
    }

    void Make(Device::Kind kind) {
        Device::Current().kind = kind;
        view = AddTemplate<AccountSelectView>("UI/AccountSelectView");
        const Ref<SceneObject> object = SceneObject::Create("Account");
        object->SetActive(false);
        object->AddComponent<GoogleCredentialProvider>();
        object->AddComponent<GameCenterCredentialProvider>();
        object->AddComponent<FacebookCredentialProvider>();
        object->AddComponent<TokenCredentialProvider>();
        manager = object->AddComponent<AccountManager>();
        SetField(manager, "_splashScreen", AddTemplate<SplashScreen>("UI/SplashScreen"));
        SetField(manager, "_signInView", view);
        object->SetActive(true);
        view->Hide();
    }

    void Request() {
        manager->RequestCredential([this](const CredentialRef& got) { credentials.push_back(got); });
    }
    std::vector<Ref<CredentialTypeView>> Offered() const {
        return view->GetObject()->FindAllInDescendants<CredentialTypeView>();
    }
    void Choose(CredentialType type) {
        for (const auto& one : Offered()) {
            if (one->CredentialId() == type) one->GetComponent<Button>()->Clicked().Raise();
        }
    }
    static std::string TitleOfAlert() {
        const auto dialog = SceneObject::FindAnywhere<Dialog>();
        return dialog ? dialog->Title() : "";
    }
    static void PressOk() {
        SceneObject::FindAnywhere<Dialog>()->GetObject()->FindInDescendants<Button>()->Clicked().Raise();
    }

    std::shared_ptr<FakeGoogleSignIn> google = std::make_shared<FakeGoogleSignIn>();
    std::shared_ptr<FakeGameCenter> gameCenter = std::make_shared<FakeGameCenter>();
    Ref<AccountSelectView> view;
    Ref<AccountManager> manager;
    std::vector<CredentialRef> credentials;
};

TEST_F(AccountManagerTest, RemembersHowThePlayerSignedIn) {
    Make(Device::Kind::Android);
    Request();
    EXPECT_TRUE(view->IsShown());
    Choose(CredentialType::Google);
    EXPECT_FALSE(view->IsShown());
    google->pending({.code = "code", .error = {}});
    Frame(4);
    ASSERT_EQ(credentials.size(), 1u);
    EXPECT_EQ(dynamic_cast<const Brannic::GoogleCredential&>(*credentials[0]).AuthCode, "code");
    EXPECT_EQ(manager->CurrentCredentialType(), CredentialType::Google);

    Request();
    EXPECT_FALSE(view->IsShown());  // not asked again
    google->pending({.code = "next", .error = {}});
    Frame(4);
    EXPECT_EQ(credentials.size(), 2u);

    manager->SignOut();
    EXPECT_EQ(AccountManager::StoredCredentialType(), CredentialType::None);
    EXPECT_EQ(google->signOuts, 1);
}

TEST_F(AccountManagerTest, LetsThePlayerChooseAgainAfterAFailure) {
    Make(Device::Kind::Android);
    AccountManager::StoreCredentialType(CredentialType::Google);
    const GoogleSignIn::Answer cancelled{.isCancelled = true, .code = {}, .error = {}},
        failed{.code = {}, .error = "NETWORK_ERROR"}, withoutCode{.code = {}, .error = {}};
    for (const auto& answer : {cancelled, failed, withoutCode}) {
        Request();
        if (view->IsShown()) Choose(CredentialType::Google);
        google->pending(answer);
        Frame(4);
        EXPECT_EQ(TitleOfAlert(), "Google");
        EXPECT_EQ(AccountManager::StoredCredentialType(), CredentialType::None);
        PressOk();
        Frame(2);
        EXPECT_TRUE(view->IsShown());
    }
    EXPECT_TRUE(credentials.empty());
}

TEST_F(AccountManagerTest, OffersWhatTheDeviceHas) {
    using enum CredentialType;
    const std::pair<Device::Kind, std::vector<CredentialType>> cases[] = {
        {Device::Kind::Desktop, {Token}},
        {Device::Kind::Android, {Google, Facebook}},
        {Device::Kind::Ios, {Google, Facebook, GameCenter}},
    };
    for (const auto& [kind, expected] : cases) {
        Make(kind);
        view->Show();
        std::vector<CredentialType> offered;
        for (const auto& one : Offered()) offered.push_back(one->CredentialId());
        EXPECT_EQ(offered, expected);
    }
}

TEST_F(AccountManagerTest, ProvesWhoThePlayerIsAtGameCenter) {
    Make(Device::Kind::Ios);
    AccountManager::StoreCredentialType(CredentialType::GameCenter);
    Request();
    gameCenter->Authenticated.Raise(std::optional<GameCenter::Failure>());
    EXPECT_EQ(gameCenter->signatureRequests, 1);
    const GameCenter::Signature signature{
        .publicKeyAddress = "https://keys", .signature = {1}, .salt = {2}, .timestamp = 3};
    gameCenter->Signed.Raise(signature, std::optional<GameCenter::Failure>());
    Frame(3);
    ASSERT_EQ(credentials.size(), 1u);
    EXPECT_EQ(dynamic_cast<const Brannic::GameCenterCredential&>(*credentials[0]).Timestamp, 3);

    Request();  // Game Center can only be asked once per run
    Frame(3);
    EXPECT_EQ(credentials.size(), 1u);
    EXPECT_EQ(TitleOfAlert(), "GameCenter");
}

TEST_F(AccountManagerTest, UsesTheStoredAccountOnADesktop) {
    Make(Device::Kind::Desktop);
    AccountCredential{"me", "secret"}.Save();
    Request();
    EXPECT_FALSE(view->IsShown());  // there is no other kind to choose
    EXPECT_THROW(manager->GetComponent<TokenCredentialProvider>()->RequestCredential(nullptr),
                 InvalidOperationError);  // one at a time
    Frame(3);
    ASSERT_EQ(credentials.size(), 1u);
    EXPECT_EQ(dynamic_cast<const Brannic::TokenCredential&>(*credentials[0]).Token, "me\nsecret");

    manager->SignOut();
    Request();
    EXPECT_FALSE(view->IsShown());
    Frame(3);
    EXPECT_EQ(credentials.size(), 2u);
}

TEST_F(AccountManagerTest, IgnoresAnUnknownStoredCredentialType) {
    for (const char* const text : {"google", "1", "", "Nobody"}) {
        Preferences().Set("credential-type", text);
        EXPECT_EQ(AccountManager::StoredCredentialType(), CredentialType::None) << text;
    }
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main::Account
