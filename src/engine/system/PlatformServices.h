#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Event.h"

/// What phones and their makers offer beside the game. Each class stands for "not available" and answers that
/// way; a platform that has the service derives from it. FakePlatform.h has those for tests.
namespace Engine {

/// Signs the player in with his Google account.
class GoogleSignIn {
  public:
    struct Answer {
        bool isCancelled = false;
        std::string code;                  // for our servers; empty when it failed
        std::optional<std::string> error;  // why
    };

    virtual ~GoogleSignIn() = default;
    virtual bool IsConfigured() const { return true; }
    /// Once per run: the id under which Google knows the game, and what it asks for.
    virtual void Configure(const std::string& clientId, bool wantsCode, bool wantsEmail) {}
    /// May answer on any thread.
    virtual void SignIn(Action<const Answer&> callback) { callback({.code = {}, .error = "not available"}); }
    virtual void SignOut() {}
};

/// Signs the player in with his Game Center account. Both events are raised on the main thread.
class GameCenter {
  public:
    struct Failure {
        int code = 0;
        std::string text;
    };
    /// Proves to our servers who the player is.
    struct Signature {
        std::string publicKeyAddress;
        Bytes signature, salt;
        std::int64_t timestamp = 0;
    };

    virtual ~GameCenter() = default;
    virtual bool IsInitialized() const { return false; }
    /// Asks the player to sign in; ends in Authenticated.
    virtual void Initialize() { Authenticated.Raise(Failure{0, "not available"}); }
    /// Ends in Signed.
    virtual void RequestSignature() { Signed.Raise(Signature(), Failure{0, "not available"}); }
    virtual std::string PlayerId() const { return {}; }
    virtual std::string PlayerName() const { return {}; }

    /// Without a failure it went well.
    Event<const std::optional<Failure>&> Authenticated;
    Event<const Signature&, const std::optional<Failure>&> Signed;
};

/// Lets the player choose one of his pictures.
class PicturePicker {
  public:
    virtual ~PicturePicker() = default;
    virtual bool IsAvailable() const { return false; }
    /// `mimeType` says which files fit: "image/*". Calls back on the main thread with the file's path, or
    /// with none when the player chose nothing.
    virtual void Pick(const std::string& title, const std::string& mimeType,
                      Action<const std::optional<std::string>&> callback) {
        callback(std::nullopt);
    }
};

/// The pictures that an iPhone has taken.
class PhotoLibrary {
  public:
    struct Failure {
        int code = 0;
        std::string text;
    };

    virtual ~PhotoLibrary() = default;
    virtual bool IsAvailable() const { return false; }
    /// Ends in Picked.
    virtual void Pick() { Picked.Raise(Bytes(), Failure{0, "not available"}); }

    /// The file of the chosen picture. Raised on the main thread.
    Event<const Bytes&, const std::optional<Failure>&> Picked;
};

/// Short films that the player watches for a reward.
class RewardedVideos {
  public:
    virtual ~RewardedVideos() = default;
    virtual void Start(const std::string& publisherId, int flags) {}
    /// Asks for a video to be loaded.
    virtual void Fetch() {}
    virtual bool IsReady() const { return false; }
    virtual void Show() {}

    /// What happens to a video (the state's name), and with which tag it was asked for.
    Event<const std::string&, const std::string&> Displayed;
};

/// The services of this platform. Tests replace them.
struct PlatformServices {
    std::shared_ptr<GoogleSignIn> googleSignIn = std::make_shared<GoogleSignIn>();
    std::shared_ptr<GameCenter> gameCenter = std::make_shared<GameCenter>();
    std::shared_ptr<PicturePicker> picturePicker = std::make_shared<PicturePicker>();
    std::shared_ptr<PhotoLibrary> photoLibrary = std::make_shared<PhotoLibrary>();
    std::shared_ptr<RewardedVideos> rewardedVideos = std::make_shared<RewardedVideos>();
    /// The text that the game was opened with, when that was done from a notification.
    std::optional<std::string> launchPayload;

    static PlatformServices& Current() {
        static PlatformServices& services = *new PlatformServices;
        return services;
    }
};

}  // namespace Engine
