#pragma once

#include <cstdint>
#include <string>

#include "engine/runtime/Bytes.h"

namespace Vornhelm::Brannic {

/// What a sign-in provider gave the game. The client passes it to the backend's service for that provider.
/// Credentials never change after they are created.
class ICredential {
  public:
    virtual ~ICredential() = default;
};

class GoogleCredential : public ICredential {
  public:
    /// Throws if the code is empty.
    explicit GoogleCredential(std::string authCode);
    const std::string AuthCode;
};

class GameCenterCredential : public ICredential {
  public:
    /// Throws if the ID, bundle, address or name is empty.
    GameCenterCredential(std::string playerId, std::string bundleId, std::string publicKeyUrl,
                         Engine::Bytes signature, std::int64_t timestamp, Engine::Bytes salt,
                         std::string playerName);
    const std::string PlayerId;
    const std::string BundleId;
    const std::string PublicKeyUrl;
    const Engine::Bytes Signature;
    const std::int64_t Timestamp;
    const Engine::Bytes Salt;
    const std::string PlayerName;
};

class FacebookCredential : public ICredential {
  public:
    explicit FacebookCredential(std::string token) : Token(std::move(token)) {}
    const std::string Token;
};

/// For desktops and tests: the account's token and password, separated by a line feed.
class TokenCredential : public ICredential {
  public:
    explicit TokenCredential(std::string token) : Token(std::move(token)) {}
    const std::string Token;
};

}  // namespace Vornhelm::Brannic
