#include "tarnwick/account/PhoneCredentialProviders.h"

#include <atomic>

#include "engine/runtime/Text.h"
#include "engine/system/Device.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Account {

FIELDS(GoogleCredentialProvider, _webClientId)
FIELDS(GameCenterCredentialProvider)
FIELDS(FacebookCredentialProvider)

// --- Google ---

namespace {

/// Google may answer on any thread. Do not read the answer before `hasArrived` is set.
struct GoogleAnswer {
    GoogleSignIn::Answer answer;
    std::atomic<bool> hasArrived = false;
};

SignInResult ResultOf(const GoogleSignIn::Answer& answer) {
    if (answer.isCancelled) return SignInResult::Cancelled();
    if (answer.error) return SignInResult::Error(answer.error);
    if (answer.code.empty()) return SignInResult::Error("Google has sent no code");
    return SignInResult::Success(std::make_shared<Brannic::GoogleCredential>(answer.code));
}

}  // namespace

bool GoogleCredentialProvider::IsAvailable() const {
    return Device::Current().IsMobile();
}

void GoogleCredentialProvider::SignOut() {
    PlatformServices::Current().googleSignIn->SignOut();
}

void GoogleCredentialProvider::RequestCredential(Callback callback) {
    CredentialProvider::RequestCredential(std::move(callback));
    GoogleSignIn& google = *PlatformServices::Current().googleSignIn;
    if (!google.IsConfigured()) google.Configure(_webClientId, true, true);
    if (Device::Current().IsIos()) google.SignOut();  // otherwise it answers with the previous account
    StartRoutine(SignInRoutine());
}

Routine GoogleCredentialProvider::SignInRoutine() {
    const auto google = std::make_shared<GoogleAnswer>();
    PlatformServices::Current().googleSignIn->SignIn(
        Engine::Action<const GoogleSignIn::Answer&>([google](const GoogleSignIn::Answer& answer) {
            google->answer = answer;
            google->hasArrived = true;
        }));
    while (!google->hasArrived) co_yield Wait::Frame();
    DeliverResult(ResultOf(google->answer));
}

// --- Game Center ---

namespace {

constexpr char BundleId[] = "vornhelm.tarnwick";

/// Game Center's error code if the player, or the phone, has not allowed the sign-in.
constexpr int Refused = 2;

SignInResult ResultOf(const GameCenter::Failure& failure) {
    return SignInResult::Error(failure.code == Refused ? LocalizationTerms::Account::Text3() : failure.text);
}

}  // namespace

bool GameCenterCredentialProvider::IsAvailable() const {
    return Device::Current().IsIos();
}

void GameCenterCredentialProvider::WhenCreated() {
    _gameCenter = PlatformServices::Current().gameCenter;
    _gameCenter->Authenticated.Add(this, &GameCenterCredentialProvider::OnAuthenticated);
    _gameCenter->Signed.Add(this, &GameCenterCredentialProvider::OnSigned);
}

void GameCenterCredentialProvider::RequestCredential(Callback callback) {
    CredentialProvider::RequestCredential(std::move(callback));
    if (_gameCenter->IsInitialized()) {
        DeliverResult(SignInResult::Error(LocalizationTerms::Account::Text2()));
    } else {
        _gameCenter->Initialize();
    }
}

void GameCenterCredentialProvider::OnAuthenticated(const Failure& failure) {
    if (failure) {
        DeliverResult(ResultOf(*failure));
    } else {
        _gameCenter->RequestSignature();
    }
}

void GameCenterCredentialProvider::OnSigned(const GameCenter::Signature& signature, const Failure& failure) {
    if (!failure) {
        return DeliverResult(SignInResult::Success(std::make_shared<Brannic::GameCenterCredential>(
            _gameCenter->PlayerId(), BundleId, signature.publicKeyAddress, signature.signature,
            signature.timestamp, signature.salt, _gameCenter->PlayerName())));
    }
    DeliverResult(ResultOf(*failure));
    if (failure->code != Refused) {
        RaiseLater(Format("Game Center gave no signature: {0}, {1}", failure->code, failure->text));
    }
}

// --- Facebook ---

bool FacebookCredentialProvider::IsAvailable() const {
    return Device::Current().IsMobile();
}

}  // namespace Vornhelm::Tarnwick::Main::Account
