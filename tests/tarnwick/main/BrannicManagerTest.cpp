#include "tarnwick/main/BrannicManager.h"

#include "MenuFixture.h"
#include "tarnwick/main/account/AccountManager.h"
#include "tarnwick/main/account/TokenCredentialProvider.h"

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

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
