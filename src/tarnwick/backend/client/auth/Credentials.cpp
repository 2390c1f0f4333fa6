#include "tarnwick/backend/client/auth/Credentials.h"

#include "engine/runtime/Error.h"

namespace Vornhelm::Brannic {

namespace {

std::string Required(std::string text, const char* name) {
    if (text.empty()) throw Engine::ArgumentNullError(name);
    return text;
}

}  // namespace

GoogleCredential::GoogleCredential(std::string authCode)
    : AuthCode(Required(std::move(authCode), "authCode")) {}

GameCenterCredential::GameCenterCredential(std::string playerId, std::string bundleId,
                                           std::string publicKeyUrl, Engine::Bytes signature,
                                           std::int64_t timestamp, Engine::Bytes salt, std::string playerName)
    : PlayerId(Required(std::move(playerId), "playerId")),
      BundleId(Required(std::move(bundleId), "bundleId")),
      PublicKeyUrl(Required(std::move(publicKeyUrl), "publicKeyUrl")),
      Signature(std::move(signature)),
      Timestamp(timestamp),
      Salt(std::move(salt)),
      PlayerName(Required(std::move(playerName), "playerName")) {}

}  // namespace Vornhelm::Brannic
