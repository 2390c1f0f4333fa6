#include "servers/LocalServices.h"

namespace Servers {

LocalServices::LocalServices(const Settings& settings)
    : _store(settings.store, settings.pictures),
      _backend(_store, {.host = settings.address}),
      _rooms({.address = settings.address}) {}

bool LocalServices::Answer(const std::string& address) {
    try {
        const int port = BackendServer::Settings().port;
        return Engine::TcpSocket::Connect(address, port, std::chrono::milliseconds(500)) != nullptr;
    } catch (const Engine::SocketError&) {
        return false;
    }
}

}  // namespace Servers
