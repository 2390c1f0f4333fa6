#include "tarnwick/main/StartUp.h"

#include "engine/runtime/Guid.h"
#include "engine/system/Device.h"
#include "tarnwick/backend/client/engine/BrannicEngineApi.h"
#include "tarnwick/main/account/AccountManager.h"
#include "tarnwick/service/AccountCredential.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

using Account::AccountManager;

void PrepareAccount() {
    if (!AccountCredential::Load()) AccountCredential{NewGuid(), NewGuid()}.Save();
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
