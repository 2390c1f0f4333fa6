#include "tarnwick/account/BrannicManager.h"

#include "engine/canvas/TextInput.h"
#include "engine/input/Input.h"
#include "engine/runtime/TcpSocket.h"
#include "engine/scene/Templates.h"
#include "tarnwick/account/AccountManager.h"
#include "tarnwick/account/TokenCredentialProvider.h"
#include "tarnwick/backend/client/core/BrannicClientException.h"
#include "tarnwick/backend/rpc/RpcConnection.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/main/LoginDialog.h"
#include "tarnwick/main/MenuFixture.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

TEST_F(MenuTest, PlayersCanSignOutOfAnExistingSession) {
    using Account::AccountManager;
    AccountManager::StoreCredentialType(CredentialType::Token);
    const Ref<SceneObject> object = SceneObject::Create("Account");
    object->SetActive(false);
    object->AddComponent<Account::TokenCredentialProvider>();
    const auto accounts = object->AddComponent<AccountManager>();
    SetField(accounts, "_signInView", AddTemplate<Account::AccountSelectView>("UI/AccountSelectView"));
    const auto manager = object->AddComponent<BrannicManager>();
    SetField(manager, "_accountManager", accounts);
    object->SetActive(true);

    manager->EnsureSignedIn();
    EXPECT_EQ(manager->CurrentCredentialType(), CredentialType::Token);
    Finish(manager->SignOutAsync());
    EXPECT_FALSE(Brannic::BrannicClient::Instance()->HasSession());
    EXPECT_EQ(AccountManager::StoredCredentialType(), CredentialType::None);
}

/// Provides a manager that can sign the player in.
class SignInTest : public MenuTest {
  protected:
    Ref<BrannicManager> MakeManager() {
        using Account::AccountManager;
        AccountManager::StoreCredentialType(CredentialType::Token);
        const Ref<SceneObject> object = SceneObject::Create("Account");
        object->SetActive(false);
        object->AddComponent<Account::TokenCredentialProvider>();
        const auto splash = AddTemplate<SplashScreen>("UI/SplashScreen");
        const auto accounts = object->AddComponent<AccountManager>();
        SetField(accounts, "_signInView", AddTemplate<Account::AccountSelectView>("UI/AccountSelectView"));
        SetField(accounts, "_splashScreen", splash);
        const auto manager = object->AddComponent<BrannicManager>();
        SetField(manager, "_accountManager", accounts);
        SetField(manager, "_splashScreen", splash);
        object->SetActive(true);
        return manager;
    }
};

/// The services end one after the other, while the player signs in or is in the menu.
class LostServices : public SignInTest, public testing::WithParamInterface<std::tuple<bool, bool>> {};

TEST_P(LostServices, AreReportedOnce) {
    const auto [signsIn, isBackendFirst] = GetParam();
    const auto manager = MakeManager();
    const auto isTold = [] {
        return std::ranges::any_of(OpenDialogs(), [](const Ref<Dialog>& dialog) {
            return !dialog->GetObject()->FindAllInDescendants<Button>().empty();
        });
    };
    if (signsIn) Finish(Brannic::BrannicClient::Instance()->LogoutAsync());
    if (isBackendFirst) backend.reset();
    if (!isBackendFirst) players.reset();
    if (signsIn) manager->EnsureSignedIn();
    ASSERT_TRUE(RunUntil(isTold));
    backend.reset();
    players.reset();
    ASSERT_TRUE(RunUntil(
        [&] { return !skerrow->IsConnected() && !Brannic::BrannicClient::Instance()->IsConnected(); }));
    Frame(20);
    // The dialog about the backend alone may still be open.
    EXPECT_TRUE(RunUntil([&] {
        return isTold() && OpenDialogs().size() == 1 &&
               OpenDialogs()[0]->Title() == *LocalizationTerms::Service::Text2();
    })) << OpenDialogs().size();
}
INSTANTIATE_TEST_SUITE_P(Orders, LostServices, testing::Combine(testing::Bool(), testing::Bool()));

TEST_F(SignInTest, PlayersDoNotWaitLongForASilentBackend) {
    MakeManager();
    const auto findButton = []() -> Ref<Button> {
        for (const Ref<Dialog>& dialog : OpenDialogs()) {
            const auto buttons = dialog->GetObject()->FindAllInDescendants<Button>();
            if (!buttons.empty()) return buttons[0];
        }
        return nullptr;
    };
    BrannicManager::ConnectTimeout = std::chrono::seconds(2);
    backend.reset();
    ASSERT_TRUE(RunUntil([&] { return bool(findButton()); }));
    const Engine::TcpListener silent(address, Servers::BackendServer::Settings().port);
    Frame(2);
    Tap(CenterOf(*findButton()));
    ASSERT_TRUE(RunUntil([&] { return !findButton(); }));
    const auto start = std::chrono::steady_clock::now();
    ASSERT_TRUE(RunUntil([&] { return bool(findButton()); }));
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(9))
        << "the player waited until the connection counted as lost";
}

// During a search, no dialog offers to sign in again, so the game has to do it by itself.
TEST_F(SignInTest, PlayersWhoSearchWhileAllServicesAreAwayAreSignedInAfterwards) {
    const auto client = Brannic::BrannicClient::Instance();
    const auto manager = MakeManager();
    Finish(client->LogoutAsync());
    ServiceScreens::Search = SceneObject::CreateWith<View>("Search");
    backend.reset();
    players.reset();
    ASSERT_TRUE(RunUntil([&] { return !skerrow->IsConnected(); }));
    manager->EnsureSignedIn();
    Frame(20);
    // This waits until the sign-in has failed.
    EXPECT_THROW(Finish(client->ConnectAsync()), Brannic::BrannicClientException)
        << "it connected without a sign-in";
    Frame(5);

    backend = std::make_unique<Servers::BackendServer>(store, Servers::BackendServer::Settings{address});
    players = std::make_unique<Servers::PlayerServer>(
        store, Servers::PlayerServer::Settings{.host = address, .port = 0});
    ServiceAddress::Current().webSocketPort = players->Port();
    ASSERT_TRUE(RunUntil([&] { return skerrow->IsConnected(); }));
    ServiceScreens::Search->Hide();
    EXPECT_TRUE(RunUntil([&] { return client->IsConnected(); }));
    EXPECT_TRUE(OpenDialogs().empty());
}

TEST_F(MenuTest, AnotherAccountDoesNotContinueThePreviousSession) {
    world.SetSceneReader([](const std::string& name, World& in, const std::shared_ptr<Scene>& scene) {
        if (name == SectionNames::Welcome) ReadSceneFile(name, in, scene);
    });
    const auto signIn = [&](const char* account) {
        Scene::Load(SectionNames::Welcome);
        Frame();
        const auto dialog = SceneObject::FindAnywhere<LoginDialog>();
        FindDescendant(*dialog, "AccountPanel/Panel/Account")->GetComponent<TextInput>()->SetText(account);
        FindDescendant(*dialog, "AccountPanel/Panel/Password")
            ->GetComponent<TextInput>()
            ->SetText("password");
        dialog->UseNew();
        ASSERT_TRUE(RunUntil([] { return Scene::IsLoaded(SectionNames::Main); }));
    };
    signIn("mine");
    EXPECT_TRUE(Brannic::BrannicClient::Instance()->HasSession());
    store.Accounts().SignIn("other\npassword");
    signIn("other");
    EXPECT_FALSE(Brannic::BrannicClient::Instance()->HasSession());

    // The same holds for a session that a slow backend is still creating.
    backend.reset();
    Engine::TcpListener slow(address, Servers::BackendServer::Settings().port);
    const auto client = Brannic::BrannicClient::Instance();
    const auto last = client->AuthenticateAsync(std::make_shared<Brannic::TokenCredential>("other"));
    const auto connection = slow.Accept();
    store.Accounts().SignIn("third\npassword");
    signIn("third");
    EXPECT_EQ(client->Connection()->State(), RpcSupport::RpcConnectionState::Disconnected);
}

// Loading the menu can take seconds.
TEST_F(MenuTest, PlayersWhoPressPlaySeeThatTheMenuLoads) {
    world.SetSceneReader(ReadSceneFile);
    Scene::Load(SectionNames::Welcome);
    Frame(2);
    const auto dialog = SceneObject::FindAnywhere<LoginDialog>();
    const Ref<Transform> button = FindDescendant(*dialog, "Safe/Play");
    ASSERT_TRUE(UiUtils::IsReachable(*button));
    dialog->UseCurrent();
    EXPECT_FALSE(UiUtils::IsReachable(*button)) << "the button is not behind the splash screen";
}

TEST_F(MenuTest, EnterAfterThePasswordSignsIn) {
    world.SetSceneReader([](const std::string& name, World& in, const std::shared_ptr<Scene>& scene) {
        if (name == SectionNames::Welcome) ReadSceneFile(name, in, scene);
    });
    Scene::Load(SectionNames::Welcome);
    Frame();
    store.Accounts().SignIn("other\npassword");
    const auto dialog = SceneObject::FindAnywhere<LoginDialog>();
    FindDescendant(*dialog, "AccountPanel")->GetComponent<View>()->Show();
    FindDescendant(*dialog, "AccountPanel/Panel/Account")->GetComponent<TextInput>()->SetText("other");
    const auto password = FindDescendant(*dialog, "AccountPanel/Panel/Password")->GetComponent<TextInput>();
    password->SetText("password");
    password->Focus();
    Frame();
    Input::Feed(Key::Enter, true);
    EXPECT_TRUE(RunUntil([] { return Scene::IsLoaded(SectionNames::Main); }));
}

TEST_F(MenuTest, PlayersAreToldIfTheirAccountCannotBeStored) {
    world.SetSceneReader(ReadSceneFile);
    Scene::Load(SectionNames::Welcome);
    Frame();
    store.Accounts().SignIn("other\npassword");
    const auto dialog = SceneObject::FindAnywhere<LoginDialog>();
    FindDescendant(*dialog, "AccountPanel/Panel/Account")->GetComponent<TextInput>()->SetText("other");
    FindDescendant(*dialog, "AccountPanel/Panel/Password")->GetComponent<TextInput>()->SetText("password");
    Device::Current().dataFolder = folder / "players.sqlite";  // a file, so nothing can be written in it
    dialog->UseNew();
    EXPECT_TRUE(RunUntil([] {
        return std::ranges::any_of(OpenDialogs(), [](const Ref<Dialog>& open) {
            return FindDescendant(*open, "Panel/Text")->GetComponent<Label>()->Text() ==
                   *LocalizationTerms::Service::OperationFailed();
        });
    }));
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
