#include "tarnwick/account/BrannicManager.h"

#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/client/core/ErrorCodes.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/core/MainThreadScheduler.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/service/UserEventReporter.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main {

using Brannic::BrannicClient;
using Terms = LocalizationTerms;

namespace {

/// Reports a failure by the name of its type.
void Report(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        UserEventReporter::ReportBackendFailure(NameOf(typeid(error)));
    }
}

/// Whether the player service is connected. If it is not, its own dialogs inform the player, and the menu
/// shows none about the backend.
bool IsServiceConnected() {
    return Skerrow::Instance() && Skerrow::Instance()->IsConnected();
}

/// Stops waiting for a silent backend after a while, because the player cannot press anything in the
/// meantime. The attempt continues: the next one waits for it, and has nothing to do if it has worked.
Task<> ConnectInTime() {
    const auto end = std::chrono::steady_clock::now() + BrannicManager::ConnectTimeout;
    const Task<> attempt = BrannicClient::Instance()->ConnectAsync();
    while (!attempt.IsCompleted()) {
        if (std::chrono::steady_clock::now() >= end) {
            throw RpcSupport::RpcConnectionException("the backend does not answer");
        }
        co_await Delay(std::chrono::milliseconds(20));
    }
    attempt.GetResult();
}

}  // namespace

FIELDS(BrannicManager, _splashScreen, _accountManager)

void BrannicManager::WhenCreated() {
    _instance = this;
    // The client raises the event on a thread of its connection, where nothing in the scene may be touched.
    _clientLostConnection = [handler = Engine::Action<>(this, &BrannicManager::OnConnectionLost)] {
        MainThreadScheduler::UpdateScheduler().Context()->Post(handler);
    };
    BrannicClient::Instance()->ConnectionFailed.Add(_clientLostConnection);
}

void BrannicManager::WhenDestroyed() {
    if (BrannicClient::IsInitialized()) {
        BrannicClient::Instance()->ConnectionFailed.Remove(_clientLostConnection);
    }
    _instance = nullptr;
}

// --- Signing in ---

void BrannicManager::EnsureSignedIn() {
    const auto client = BrannicClient::Instance();
    if (!client->HasSession()) return SignInWithRememberedAccount();
    _accountManager->ContinueSession();
    if (client->IsConnected()) {
        OnSignedIn();
    } else {
        Reconnect();
    }
}

void BrannicManager::SignInWithRememberedAccount() {
    _accountManager->RequestCredential(
        {this, [this](const Account::CredentialRef& credential) { Detach(Authenticate(credential)); }});
}

void BrannicManager::SignInWithOtherAccount() {
    _accountManager->ChooseAccount(
        {this, [this](const Account::CredentialRef& credential) { Detach(Authenticate(credential)); }});
}

Task<> BrannicManager::Authenticate(Account::CredentialRef credential) {
    const Ref<BrannicManager> self(this);
    _splashScreen->ShowProgress(*Terms::Service::Text4());
    std::exception_ptr failure;
    try {
        co_await BrannicClient::Instance()->AuthenticateAsync(credential);
    } catch (...) {
        failure = std::current_exception();
    }
    if (!self) co_return;  // the menu has ended in the meantime
    failure ? ReportFailure(failure) : OnSignedIn();
}

void BrannicManager::ReportFailure(const std::exception_ptr& failure) {
    const Engine::Action<> tryAgain(this, &BrannicManager::SignInWithRememberedAccount);
    const Engine::Action<> chooseOther(this, &BrannicManager::SignInWithOtherAccount);
    const auto showRejected = [&] {
        Dialogs::ShowAlert(Terms::Service::Text6(), Terms::Account::Text4(), chooseOther);
        Report(failure);
    };
    try {
        std::rethrow_exception(failure);
    } catch (const RpcSupport::RpcConnectionException&) {
        if (IsServiceConnected()) {
            ServiceDialogs::ShowBackendLost(Terms::Service::Text6(), tryAgain);
        } else {
            StartRoutine(ReconnectAfterSearch());
        }
    } catch (const Brannic::ErrorCode2203Exception&) {
        showRejected();
    } catch (const Brannic::ErrorCode2201Exception&) {
        showRejected();
        throw;
    } catch (const Brannic::ErrorCode2202Exception&) {
        showRejected();
        throw;
    } catch (const Brannic::ErrorCode9999Exception&) {
        Dialogs::ShowAlert(Terms::Common::ErrorTitle(), Terms::Account::Text5(), tryAgain);
    } catch (const RpcSupport::ErrorCode500Exception&) {
        // Nothing is wrong with the account.
        const int notStored = int(ServiceProtocol::Notice::NotStored);
        Dialogs::ShowAlert(Terms::Common::ErrorTitle(), Terms::Service::Notice(notStored), tryAgain);
        Report(failure);
        throw;
    } catch (const std::exception&) {
        Dialogs::ShowAlert(Terms::Common::ErrorTitle(), Terms::Service::OperationFailed(), chooseOther);
        Report(failure);
        Log::Of<BrannicManager>().Error(failure);
        throw;
    }
}

Task<> BrannicManager::SignOutAsync() {
    const Ref<BrannicManager> self(this);
    _accountManager->SignOut();
    co_await BrannicClient::Instance()->LogoutAsync();
    if (self) _signedOut.Raise();
}

// --- Reconnecting ---

void BrannicManager::Reconnect() {
    Detach(ReconnectOnce());
}

Task<> BrannicManager::ReconnectOnce() {
    const Ref<BrannicManager> self(this);
    const Ref<Dialog> progress = Dialogs::Create(Terms::Service::Text2(), Terms::Service::Text5(), {});
    const Engine::Action<> tryAgain(this, &BrannicManager::Reconnect);
    bool isLost = false;
    std::optional<std::string> failure;
    try {
        co_await AsyncDialogs::ShowWhile(progress, ConnectInTime());
    } catch (const RpcSupport::RpcConnectionException&) {
        isLost = true;
    } catch (const std::exception&) {
        Log::Of<BrannicManager>().Error(std::current_exception());
        failure = *Terms::Service::OperationFailed();
    }
    if (!self) co_return;
    if (!isLost && !failure) {
        OnReconnected();
    } else if (!BrannicClient::Instance()->HasSession()) {
        SignInWithRememberedAccount();  // the backend has ended the session
    } else if (!IsServiceConnected()) {
        StartRoutine(ReconnectAfterSearch());
    } else {
        isLost ? ServiceDialogs::ShowBackendLost(Terms::Service::Text2(), tryAgain)
               : void(Dialogs::ShowAlert(Terms::Service::Text2(), failure, tryAgain));
    }
}

// --- Events ---

void BrannicManager::OnSignedIn() {
    _signedIn.Raise();
}

void BrannicManager::OnReconnected() {
    _reconnected.Raise();
}

void BrannicManager::OnConnectionLost() {
    _connectionLost.Raise();
    StartRoutine(ReconnectAfterSearch());
}

Routine BrannicManager::ReconnectAfterSearch() {
    // A search needs no backend, and a match reconnects to it by itself.
    while (ServiceScreens::IsSearching() || !IsServiceConnected()) co_yield Wait::Seconds(0.3f);
    const auto client = BrannicClient::Instance();
    if (client->IsConnected()) co_return;
    client->HasSession() ? Reconnect() : SignInWithRememberedAccount();
}

}  // namespace Vornhelm::Tarnwick::Main
