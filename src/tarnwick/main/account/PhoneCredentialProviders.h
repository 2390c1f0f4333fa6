#pragma once

#include "tarnwick/main/account/CredentialProvider.h"
#include "tarnwick/main/account/PhoneSignIn.h"

namespace Vornhelm::Tarnwick::Main::Account {

class GoogleCredentialProvider : public CredentialProvider {
    REFLECTED(GoogleCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::Google; }
    void SignOut() override;
    void RequestCredential(Callback callback) override;

  private:
    void OnSignedIn(const GoogleSignInService::Answer& answer);
    Routine SignInOnAndroid();

    /// Under which the platform knows the game. Set in the scene.
    std::string _webClientId;
};

/// The player is signed in once while the game runs; his identity is then proved by a signature.
class GameCenterCredentialProvider : public CredentialProvider {
    REFLECTED(GameCenterCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::GameCenter; }
    void RequestCredential(Callback callback) override;

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    void OnAuthenticated(const std::optional<PlatformFailure>& failure);
    void OnSignatureReceived(const std::optional<PlatformFailure>& failure,
                             const GameCenterService::Signature& signature);

    /// The one whose events it hears.
    std::shared_ptr<GameCenterService> _service;
};

/// Takes requests, but does not answer them: the game has no sign-in flow for this platform.
class FacebookCredentialProvider : public CredentialProvider {
    REFLECTED(FacebookCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::Facebook; }
};

}  // namespace Vornhelm::Tarnwick::Main::Account
