#include "servers/LocalServices.h"

namespace Servers {

LocalServices::LocalServices(const Settings& settings)
    : _rooms({.address = settings.address}),
      _store(settings.store, settings.assets),
      _players(_store, {.host = settings.address,
                        .certificate = settings.certificate,
                        .key = settings.key,
                        .assets = settings.assets,
                        .refusal = settings.refusal,
                        .seed = settings.seed,
                        .isInRoom =
                            [this](const std::string& room, AccountId player) {
                                return _rooms.HasPlayer(room, std::to_string(player));
                            }}),
      _backend(_store, {.host = settings.address,
                        .isClosedForMaintenance =
                            settings.refusal == Vornhelm::Tarnwick::ServiceProtocol::Alert::Maintenance}) {}

bool LocalServices::AreReachable(const std::string& address) {
    // Check both: other programs also use these port numbers.
    for (const int port : {PlayerServer::Settings().port, BackendServer::Settings().port}) {
        try {
            Engine::TcpSocket::Connect(address, port, std::chrono::milliseconds(500));
        } catch (const Engine::SocketError&) {
            return false;
        }
    }
    return true;
}

}  // namespace Servers
