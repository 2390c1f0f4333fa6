#include "tarnwick/main/account/PhoneCredentialProviders.h"

#include "engine/runtime/Text.h"
#include "engine/system/Device.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Account {

FIELDS(GoogleCredentialProvider, _webClientId)
FIELDS(GameCenterCredentialProvider)
FIELDS(FacebookCredentialProvider)

namespace {

/// How both platforms say that the player, or a lock on the phone, did not allow it.
constexpr std::int32_t kRefused = 2;

constexpr char kApplicationId[] = "vornhelm.tarnwick";

SignInResult FromAuthCode(const std::string& code) {
    if (code.empty()) return SignInResult::Error("Google has sent no code");
    return SignInResult::Success(std::make_shared<Brannic::GoogleCredential>(code));
}

/// This phone lacks what the provider asks.
SignInResult Refused() {
    return SignInResult::Error(LocalizationTerms::Account::Text3());
}

}  // namespace

// --- Google ---

bool GoogleCredentialProvider::IsAvailable() const {
    return Device::Current().IsMobile();
}

void GoogleCredentialProvider::SignOut() {
    if (const auto service = PhoneSignIn::Current().google) service->SignOut();
}

void GoogleCredentialProvider::RequestCredential(Callback callback) {
    CredentialProvider::RequestCredential(std::move(callback));
    const auto service = PhoneSignIn::Current().google;
    if (service && !service->IsConfigured()) service->Configure({_webClientId, true, true});
    if (!Device::Current().IsIos()) {
        StartRoutine(SignInOnAndroid());
    } else if (service) {
        service->SignOut();
        service->SignIn({this, &GoogleCredentialProvider::OnSignedIn});
    } else {
        DeliverResult(Refused());
    }
}

void GoogleCredentialProvider::OnSignedIn(const GoogleSignInService::Answer& answer) {
    if (answer.isCancelled) return DeliverResult(SignInResult::Cancelled());
    DeliverResult(answer.hasFailed ? SignInResult::Error(answer.failure) : FromAuthCode(answer.authCode));
}

Routine GoogleCredentialProvider::SignInOnAndroid() {
    const auto signIn = PhoneSignIn::Current().android;
    if (!signIn) {
        DeliverResult(Refused());
        co_return;
    }
    const auto answer = std::make_shared<AndroidSignInCallback>();
    signIn->SignIn(answer);
    do co_yield Wait::Frame();
    while (!answer->IsCompleted());
    DeliverResult(answer->HasSucceeded() ? FromAuthCode(answer->AuthCode())
                                         : SignInResult::Error(answer->Error()));
}

// --- Game Center ---

bool GameCenterCredentialProvider::IsAvailable() const {
    return Device::Current().IsIos();
}

void GameCenterCredentialProvider::WhenCreated() {
    _service = PhoneSignIn::Current().gameCenter;
    if (!_service) return;
    _service->Authenticated.Add(this, &GameCenterCredentialProvider::OnAuthenticated);
    _service->SignatureReceived.Add(this, &GameCenterCredentialProvider::OnSignatureReceived);
}

void GameCenterCredentialProvider::WhenDestroyed() {
    if (!_service) return;
    _service->Authenticated.Remove(this, &GameCenterCredentialProvider::OnAuthenticated);
    _service->SignatureReceived.Remove(this, &GameCenterCredentialProvider::OnSignatureReceived);
}

void GameCenterCredentialProvider::RequestCredential(Callback callback) {
    CredentialProvider::RequestCredential(std::move(callback));
    if (!_service) return DeliverResult(Refused());
    if (_service->IsInitialized())
        return DeliverResult(SignInResult::Error(LocalizationTerms::Account::Text2()));
    _service->Initialize();
}

void GameCenterCredentialProvider::OnAuthenticated(const std::optional<PlatformFailure>& failure) {
    if (!failure) return _service->RequestIdentitySignature();
    DeliverResult(failure->code == kRefused ? Refused() : SignInResult::Error(failure->description));
}

void GameCenterCredentialProvider::OnSignatureReceived(const std::optional<PlatformFailure>& failure,
                                                       const GameCenterService::Signature& signature) {
    if (!failure) {
        return DeliverResult(SignInResult::Success(std::make_shared<Brannic::GameCenterCredential>(
            _service->LocalPlayerId(), kApplicationId, signature.publicKeyUrl, signature.signature,
            signature.timestamp, signature.salt, _service->LocalPlayerName())));
    }
    if (failure->code == kRefused) return DeliverResult(Refused());
    DeliverResult(SignInResult::Error(failure->description));
    RaiseLater(Format("Game Center gave no signature: {0}, {1}", failure->code, failure->description));
}

// --- Facebook ---

bool FacebookCredentialProvider::IsAvailable() const {
    return Device::Current().IsMobile();
}

}  // namespace Vornhelm::Tarnwick::Main::Account
