#pragma once

#include "engine/system/PlatformServices.h"
#include "tarnwick/account/CredentialProvider.h"

namespace Vornhelm::Tarnwick::Main::Account {

class GoogleCredentialProvider : public CredentialProvider {
    REFLECTED(GoogleCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::Google; }
    void SignOut() override;
    void RequestCredential(Callback callback) override;

  private:
    /// Sends the request, and checks in each frame whether the answer has arrived.
    Routine SignInRoutine();

    /// The ID by which Google knows the game.
    std::string _webClientId;
};

/// Asks the player to sign in, then requests a signature that proves who they are. This is only possible once
/// per run of the game.
class GameCenterCredentialProvider : public CredentialProvider {
    REFLECTED(GameCenterCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::GameCenter; }
    void RequestCredential(Callback callback) override;

  protected:
    void WhenCreated() override;

  private:
    using Failure = std::optional<GameCenter::Failure>;
    void OnAuthenticated(const Failure& failure);
    void OnSigned(const GameCenter::Signature& signature, const Failure& failure);

    std::shared_ptr<GameCenter> _gameCenter;
};

/// Takes requests, but never answers them: the game has no sign-in flow for this platform.
class FacebookCredentialProvider : public CredentialProvider {
    REFLECTED(FacebookCredentialProvider, CredentialProvider)

  public:
    bool IsAvailable() const override;
    CredentialType Type() const override { return CredentialType::Facebook; }
};

}  // namespace Vornhelm::Tarnwick::Main::Account
