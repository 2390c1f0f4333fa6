#include "servers/LocalServices.h"

namespace Servers {

LocalServices::LocalServices(const Settings& settings)
    : _store(settings.store, settings.assets),
      _players(_store, {.host = settings.address,
                        .certificate = settings.certificate,
                        .key = settings.key,
                        .assets = settings.assets,
                        .refusal = settings.refusal}),
      _rooms({.address = settings.address}),
      _backend(_store, {.host = settings.address,
                        .isClosedForMaintenance =
                            settings.refusal == Vornhelm::Tarnwick::ServiceProtocol::Alert::Maintenance}) {}

bool LocalServices::Answer(const std::string& address) {
    try {
        const int port = BackendServer::Settings().port;
        return Engine::TcpSocket::Connect(address, port, std::chrono::milliseconds(500)) != nullptr;
    } catch (const Engine::SocketError&) {
        return false;
    }
}

}  // namespace Servers
