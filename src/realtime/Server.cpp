#include "realtime/Server.h"

#include "engine/runtime/Journal.h"
#include "realtime/server/ServerLoop.h"

namespace Realtime {

/// The longest wait for messages, in ms. The network's timers are only checked between waits.
static constexpr int LongestWait = 10;

Server::Server(const Options& options) : _loop(std::make_unique<ServerLoop>(options)), _port(_loop->Port()) {
    _thread = std::thread([this] {
        while (!_isEnding) {
            Engine::Guard("the room service", [this] { _loop->Serve(LongestWait); });
            _clientCount = _loop->ClientCount();
        }
    });
}

Server::~Server() {
    _isEnding = true;
    _loop->Wake();
    _thread.join();
}

bool Server::HasPlayer(const std::string& room, const std::string& userId) const {
    return _loop->GetHall().GetPlaces().Has(room, userId);
}

}  // namespace Realtime
