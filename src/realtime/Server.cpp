#include "realtime/Server.h"

#include <future>

#include "engine/runtime/Journal.h"
#include "realtime/server/ServerLoop.h"

namespace Realtime {

/// Timers of the network are looked at this often, in ms.
static constexpr int LongestWait = 10;

Server::Server(const Options& options) : _loop(std::make_unique<ServerLoop>(options)), _port(_loop->Port()) {
    _thread = std::thread([this] {
        while (!_isEnding) {
            Engine::Guard("the room service", [this] { _loop->Serve(LongestWait); });
            _clientCount = _loop->ClientCount();
            AnswerQuestions();
        }
    });
}

Server::~Server() {
    _isEnding = true;
    _loop->Wake();
    _thread.join();
}

bool Server::HasPlayer(const std::string& room, const std::string& userId) {
    std::promise<bool> answer;
    {
        const std::lock_guard lock(_mutex);
        _questions.emplace_back([&] { answer.set_value(_loop->GetHall().HasPlayer(room, userId)); });
    }
    _loop->Wake();
    return answer.get_future().get();
}

void Server::AnswerQuestions() {
    std::vector<std::function<void()>> questions;
    {
        const std::lock_guard lock(_mutex);
        questions.swap(_questions);
    }
    for (const auto& question : questions) question();
}

}  // namespace Realtime
