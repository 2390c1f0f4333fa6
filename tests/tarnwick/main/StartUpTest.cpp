#include "tarnwick/main/StartUp.h"

#include <unistd.h>

#include "engine/runtime/Guid.h"
#include "engine/system/CredentialStore.h"
#include "tarnwick/service/AccountCredential.h"
#include "tarnwick/ui/UiFixture.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

using StartUpTest = UiTest;

TEST_F(StartUpTest, NeverReplacesAnAccountThatCannotBeReadNow) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    const std::filesystem::path account = folder / "account", hidden = folder / "hidden";
    Device::Current().dataFolder = folder;
    CredentialStore::SetPlace(CredentialStore::Place::File);
    const auto startOnce = [] {
        StartUp::Run();
        _exit(AccountCredential::Load() ? 0 : 1);
    };
    EXPECT_EXIT(startOnce(), testing::ExitedWithCode(0), "");

    // As when the player keeps his desktop's passwords locked.
    std::filesystem::rename(account, hidden);
    StartUp::Run();
    EXPECT_FALSE(AccountCredential::Load());
    EXPECT_FALSE(std::filesystem::exists(account));
    std::filesystem::rename(hidden, account);
    EXPECT_TRUE(AccountCredential::Load());
    std::filesystem::remove_all(folder);
}

TEST_F(StartUpTest, KeepsTheDevicesOwnAccountBesideAnotherOne) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / NewGuid();
    Device::Current().dataFolder = folder;
    CredentialStore::SetPlace(CredentialStore::Place::File);
    const auto startOnce = [] {
        StartUp::Run();
        const bool isOwn = AccountCredential::Load() == AccountCredential::LoadOwn();
        AccountCredential{"shared", "password"}.Save();
        _exit(isOwn ? 0 : 1);
    };
    EXPECT_EXIT(startOnce(), testing::ExitedWithCode(0), "");
    StartUp::Run();
    EXPECT_EQ(AccountCredential::Load()->token, "shared");
    const auto own = AccountCredential::LoadOwn();
    ASSERT_TRUE(AccountCredential::GoBackToOwn());
    EXPECT_EQ(AccountCredential::Load(), own);
    EXPECT_NE(own->token, "shared");
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Main
