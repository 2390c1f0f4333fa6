#include "tarnwick/main/StartUp.h"

#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "engine/system/Device.h"
#include "tarnwick/account/AccountManager.h"
#include "tarnwick/backend/client/engine/BrannicEngineApi.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/service/AccountCredential.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

using Account::AccountManager;

void PrepareAccount() {
    constexpr char hasAccount[] = "has-account";
    const auto current = AccountCredential::Load();
    auto own = AccountCredential::LoadOwn();
    // An account that cannot be read now is not lost: the player may have kept his desktop's passwords
    // locked. One that was made in its place would hide it for ever.
    if (!own && !Preferences().Has(hasAccount)) {
        own = current ? *current : AccountCredential{NewGuid(), NewGuid()};
        own->SaveAsOwn();
    }
    if (own && !current) own->Save();
    if (!Preferences().Has(hasAccount)) Preferences().Set(hasAccount, "yes");
    Guard("remembering that there is an account", [] { Preferences().Save(); });
    // Where only one kind of account can be had, the player need not choose it.
    if (!Device::Current().IsMobile() && AccountManager::StoredCredentialType() == CredentialType::None) {
        AccountManager::StoreCredentialType(CredentialType::Token);
    }
}

}  // namespace

void StartUp::Run() {
    PrepareAccount();
    Brannic::BrannicEngineApi::Init();
}

}  // namespace Vornhelm::Tarnwick::Main
