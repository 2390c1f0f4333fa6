#include "tarnwick/account/BrannicManager.h"

#include "engine/canvas/TextInput.h"
#include "engine/scene/Templates.h"
#include "tarnwick/account/AccountManager.h"
#include "tarnwick/account/TokenCredentialProvider.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/main/LoginDialog.h"
#include "tarnwick/main/MenuFixture.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

TEST_F(MenuTest, ThePlayerCanSignOutAlsoInAMenuThatFoundHimSignedIn) {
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

TEST_F(MenuTest, AnotherAccountDoesNotGoOnWithTheSessionOfTheLast) {
    world.SetSceneReader([](const std::string& name, World& in, const std::shared_ptr<Scene>& scene) {
        if (name == SectionNames::Welcome) ReadSceneFile(name, in, scene);
    });
    const auto signIn = [&](const char* account) {
        Scene::Load(SectionNames::Welcome);
        Frame();
        const auto dialog = SceneObject::FindAnywhere<LoginDialog>();
        Below(*dialog, "AccountPanel/Panel/Account")->GetComponent<TextInput>()->SetText(account);
        Below(*dialog, "AccountPanel/Panel/Password")->GetComponent<TextInput>()->SetText("password");
        dialog->UseNew();
        ASSERT_TRUE(RunUntil([] { return Scene::IsLoaded(SectionNames::Main); }));
    };
    signIn("mine");
    EXPECT_TRUE(Brannic::BrannicClient::Instance()->HasSession());
    store.Accounts().SignIn("other\npassword");
    signIn("other");
    EXPECT_FALSE(Brannic::BrannicClient::Instance()->HasSession());
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
