#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Event.h"

/// Services that phones and their makers offer to the game. By default, none is available; a platform that
/// has a service derives from its class. FakePlatform.h has fakes for tests.
namespace Engine {

/// Signs players in with their Google account.
class GoogleSignIn {
  public:
    struct Answer {
        bool isCancelled = false;
        std::string code;                  // for our servers; empty if it failed
        std::optional<std::string> error;  // the reason
    };

    virtual ~GoogleSignIn() = default;
    virtual bool IsConfigured() const { return true; }
    /// Call this once per run. `clientId` identifies the game to Google.
    virtual void Configure(const std::string& clientId, bool wantsCode, bool wantsEmail) {}
    /// May call back on any thread.
    virtual void SignIn(Action<const Answer&> callback) { callback({.code = {}, .error = "not available"}); }
    virtual void SignOut() {}
};

/// Signs players in with their Game Center account. Both events are raised on the main thread.
class GameCenter {
  public:
    struct Failure {
        int code = 0;
        std::string text;
    };
    /// Proves the player's identity to our servers.
    struct Signature {
        std::string publicKeyAddress;
        Bytes signature, salt;
        std::int64_t timestamp = 0;
    };

    virtual ~GameCenter() = default;
    virtual bool IsInitialized() const { return false; }
    /// Asks the player to sign in. Raises Authenticated when done.
    virtual void Initialize() { Authenticated.Raise(Failure{0, "not available"}); }
    /// Raises Signed when done.
    virtual void RequestSignature() { Signed.Raise(Signature(), Failure{0, "not available"}); }
    virtual std::string PlayerId() const { return {}; }
    virtual std::string PlayerName() const { return {}; }

    /// The failure is nullopt after a success.
    Event<const std::optional<Failure>&> Authenticated;
    Event<const Signature&, const std::optional<Failure>&> Signed;
};

/// Lets players choose one of their pictures.
class PicturePicker {
  public:
    virtual ~PicturePicker() = default;
    virtual bool IsAvailable() const { return false; }
    /// `mimeType` selects the files that are shown: "image/*". Calls back on the main thread with the file's
    /// path, or with nullopt if the player chose nothing.
    virtual void Pick(const std::string& title, const std::string& mimeType,
                      Action<const std::optional<std::string>&> callback) {
        callback(std::nullopt);
    }
};

/// The photos on an iPhone.
class PhotoLibrary {
  public:
    struct Failure {
        int code = 0;
        std::string text;
    };

    virtual ~PhotoLibrary() = default;
    virtual bool IsAvailable() const { return false; }
    /// Raises Picked when done.
    virtual void Pick() { Picked.Raise(Bytes(), Failure{0, "not available"}); }

    /// Raised on the main thread with the content of the chosen picture's file.
    Event<const Bytes&, const std::optional<Failure>&> Picked;
};

/// Short videos that the player watches for a reward.
class RewardedVideos {
  public:
    virtual ~RewardedVideos() = default;
    virtual void Start(const std::string& publisherId, int flags) {}
    /// Starts loading a video.
    virtual void Fetch() {}
    virtual bool IsReady() const { return false; }
    virtual void Show() {}

    /// Raised with the name of a video's new state, and with the tag of the request for it.
    Event<const std::string&, const std::string&> Displayed;
};

/// The services of this platform. Tests replace them.
struct PlatformServices {
    std::shared_ptr<GoogleSignIn> googleSignIn = std::make_shared<GoogleSignIn>();
    std::shared_ptr<GameCenter> gameCenter = std::make_shared<GameCenter>();
    std::shared_ptr<PicturePicker> picturePicker = std::make_shared<PicturePicker>();
    std::shared_ptr<PhotoLibrary> photoLibrary = std::make_shared<PhotoLibrary>();
    std::shared_ptr<RewardedVideos> rewardedVideos = std::make_shared<RewardedVideos>();
    /// The text that the game was opened with, if it was opened from a notification.
    std::optional<std::string> launchPayload;

    static PlatformServices& Current() {
        static PlatformServices& services = *new PlatformServices;
        return services;
    }
};

}  // namespace Engine
