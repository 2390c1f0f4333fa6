#pragma once

#include <string>
#include <vector>

#include "engine/system/PlatformServices.h"

/// Fakes of a phone's services. They record what they were asked, and answer when a test tells them to.
namespace Engine {

class FakeGoogleSignIn : public GoogleSignIn {
  public:
    bool IsConfigured() const override { return !clientId.empty(); }
    void Configure(const std::string& id, bool, bool) override { clientId = id; }
    void SignIn(Action<const Answer&> callback) override { pending = std::move(callback); }
    void SignOut() override { signOuts++; }

    std::string clientId;
    Action<const Answer&> pending;
    int signOuts = 0;
};

class FakeGameCenter : public GameCenter {
  public:
    bool IsInitialized() const override { return isInitialized; }
    void Initialize() override { isInitialized = true; }
    void RequestSignature() override { signatureRequests++; }
    std::string PlayerId() const override { return playerId; }
    std::string PlayerName() const override { return playerName; }

    bool isInitialized = false;
    int signatureRequests = 0;
    std::string playerId = "player", playerName = "Player";
};

class FakePicturePicker : public PicturePicker {
  public:
    bool IsAvailable() const override { return true; }
    void Pick(const std::string&, const std::string& mimeType,
              Action<const std::optional<std::string>&> callback) override {
        mimeTypes.push_back(mimeType);
        pending = std::move(callback);
    }

    std::vector<std::string> mimeTypes;
    Action<const std::optional<std::string>&> pending;
};

class FakeRewardedVideos : public RewardedVideos {
  public:
    void Start(const std::string& id, int) override { publisherId = id; }
    void Fetch() override { fetches++; }
    bool IsReady() const override { return isReady; }
    void Show() override { shows++; }

    std::string publisherId;
    bool isReady = false;
    int fetches = 0, shows = 0;
};

}  // namespace Engine
