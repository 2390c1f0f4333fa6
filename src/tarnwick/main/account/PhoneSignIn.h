#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Event.h"

namespace Vornhelm::Tarnwick::Main::Account {

/// What went wrong on a platform's side.
struct PlatformFailure {
    std::int32_t code = 0;
    std::string description;
};

/// Google's sign-in as phones other than Android have it.
class GoogleSignInService {
  public:
    struct Configuration {
        std::string webClientId;
        bool requestsAuthCode = false;
        bool requestsEmail = false;
    };
    struct Answer {
        std::string authCode;
        std::optional<std::string> failure;  // the status' name, or the message of another failure
        bool hasFailed = false;
        bool isCancelled = false;
    };

    virtual ~GoogleSignInService() = default;
    virtual bool IsConfigured() const = 0;
    virtual void Configure(Configuration configuration) = 0;
    /// Answers later, on the main thread.
    virtual void SignIn(Engine::Action<const Answer&> callback) = 0;
    virtual void SignOut() = 0;
};

/// What Android's own sign-in class calls, on a thread of its own and once. `completed` is set last: whoever
/// sees it may read the others.
class AndroidSignInCallback {
  public:
    void OnSuccess(std::string code) {
        _succeeded = true;
        _authCode = std::move(code);
        _completed = true;
    }
    void OnFailure(std::string text) {
        _succeeded = false;
        _error = std::move(text);
        _completed = true;
    }

    bool IsCompleted() const { return _completed; }
    bool HasSucceeded() const { return _succeeded; }
    const std::string& AuthCode() const { return _authCode; }
    const std::string& Error() const { return _error; }

  private:
    std::atomic<bool> _completed = false;
    std::string _authCode;
    std::string _error;
    bool _succeeded = false;
};

/// Android's own sign-in class, called for the running activity.
class AndroidSignInClass {
  public:
    virtual ~AndroidSignInClass() = default;
    virtual void SignIn(std::shared_ptr<AndroidSignInCallback> callback) = 0;
};

/// Game Center. Its answers come as events, on the main thread.
class GameCenterService {
  public:
    struct Signature {
        std::string publicKeyUrl;
        Engine::Bytes signature;
        std::int64_t timestamp = 0;
        Engine::Bytes salt;
    };

    virtual ~GameCenterService() = default;
    virtual bool IsInitialized() const = 0;
    /// Signs the player in. That can be done once while the game runs.
    virtual void Initialize() = 0;
    virtual void RequestIdentitySignature() = 0;
    virtual std::string LocalPlayerId() const = 0;
    virtual std::string LocalPlayerName() const = 0;

    // Without a failure they tell of success.
    Engine::Event<const std::optional<PlatformFailure>&> Authenticated;
    Engine::Event<const std::optional<PlatformFailure>&, const Signature&> SignatureReceived;
};

/// The sign-in of the phone that the game runs on. Desktops have none; tests put theirs in place.
struct PhoneSignIn {
    std::shared_ptr<GoogleSignInService> google;
    std::shared_ptr<AndroidSignInClass> android;
    std::shared_ptr<GameCenterService> gameCenter;

    static PhoneSignIn& Current() {
        static PhoneSignIn& current = *new PhoneSignIn;
        return current;
    }
};

}  // namespace Vornhelm::Tarnwick::Main::Account
