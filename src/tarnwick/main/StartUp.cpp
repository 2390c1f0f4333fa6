#include "tarnwick/main/StartUp.h"

#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/World.h"
#include "tarnwick/backend/client/engine/BrannicEngineApi.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Preferences.h"
#include "tarnwick/game/MatchShaders.h"
#include "tarnwick/service/AccountCredential.h"

namespace Vornhelm::Tarnwick::Main {
namespace {

/// Creates an account for a new player, but never replaces one that cannot be read: the desktop's password
/// store may just be locked or not running, and a new account would hide the old one forever.
void PrepareAccount() {
    constexpr char hasAccount[] = "has-account", hasOwn[] = "has-own-account";
    const auto current = AccountCredential::Load();
    auto own = AccountCredential::LoadOwn();
    const bool isNew = !Preferences().Has(hasAccount) && !AccountCredential::Exists();
    if (!own && !Preferences().Has(hasOwn) && !AccountCredential::OwnExists()) {
        own = isNew ? AccountCredential{NewGuid(), NewGuid()} : current;
        if (own) own->SaveAsOwn();
    }
    if (own && isNew) own->Save();
    for (const char* const key : {hasAccount, hasOwn}) {
        if (own && !Preferences().Has(key)) Preferences().Set(key, "yes");
    }
    Guard("remembering that there is an account", [] { Preferences().Save(); });
}

}  // namespace

void StartUp::Run() {
    PrepareAccount();
    Brannic::BrannicEngineApi::Init();
    World::Current().System<Game::MatchShaders>().Prepare();
}

}  // namespace Vornhelm::Tarnwick::Main
