#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <deque>
#include <string>

#include "engine/runtime/Text.h"
#include "engine/system/WebSocketClient.h"
#include "protocol/players/Fudge.h"
#include "protocol/players/Texts.h"

namespace Servers {

using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;

/// A client of the player service, for tests that write messages by hand. Its calls block.
class TestPlayer {
  public:
    TestPlayer(const std::string& address, std::string token) : _token(std::move(token)) {
        socket.OpenAsync(address).Wait();
    }
    static std::unique_ptr<TestPlayer> SignedIn(const std::string& address, const std::string& token) {
        auto player = std::make_unique<TestPlayer>(address, token);
        player->SignIn();
        return player;
    }

    void SignIn(const std::string& password = "password") {
        _keyTime = Now();
        socket.SendAsync(_token + "\n" + password).Wait();
        profile = Next("main_profile");
        id = Field(profile, "id").AsText();
    }

    void Send(const JsonMap& message) {
        _keyTime = Now();
        socket.SendAsync(Scrambler().Encode(message)).Wait();
    }
    /// Returns the answer to a request. Messages that were pushed before it can still be read.
    Json Ask(JsonMap message) {
        message.Set("request", "123456");
        Send(message);
        std::deque<Json> pushed;
        while (Field(Next(), "kind").AsText() != "reply") pushed.push_back(_last);
        const Json answer = _last;
        _unread.insert(_unread.begin(), pushed.begin(), pushed.end());
        return answer;
    }

    /// Returns the next message of a kind, and drops the others before it.
    Json Next(const std::string& kind) {
        while (Field(Next(), "kind").AsText() != kind) {
        }
        return _last;
    }
    /// Returns the kinds of all messages that were pushed and not yet read.
    std::string TakePushedKinds() {
        Ask({{"kind", "conversations"}});
        std::string kinds;
        for (const Json& message : std::exchange(_unread, {})) {
            kinds += (kinds.empty() ? "" : " ") + Field(message, "kind").AsText();
        }
        return kinds;
    }
    /// Returns the next frame unchanged, or nullopt if the service has closed the connection.
    std::optional<std::string> NextFrame() {
        const auto receive = socket.ReceiveAsync(1 << 20);
        if (!receive.Wait(std::chrono::seconds(30))) throw Engine::InvalidOperationError("nothing arrived");
        const auto received = receive.GetResult();
        return received.isClose ? std::nullopt : std::optional(received.text);
    }

    static Json Field(const Json& message, const std::string& path) {
        Json value = message;
        for (const std::string& key : Engine::Split(path, "/")) value = Json(value.AsMap().At(key));
        return value;
    }

    Engine::WebSocketClient socket;
    std::string id;
    Json profile;

  private:
    static std::int64_t Now() {
        return std::chrono::system_clock::now().time_since_epoch() / std::chrono::seconds(1);
    }
    Vornhelm::Tarnwick::Fudge Scrambler() const { return {_token, _keyTime}; }

    const Json& Next() {
        if (_unread.empty()) {
            const std::string frame = NextFrame().value();
            const Json message = Scrambler().Get(frame.substr(1, frame.size() - 2));
            if (Field(message, "kind").AsText() == "batch") {
                for (const auto& [key, part] : message.AsMap()) {
                    if (part.IsMap()) _unread.push_back(part);
                }
            } else {
                _unread.push_back(message);
            }
        }
        _last = _unread.front();
        _unread.pop_front();
        return _last;
    }

    const std::string _token;
    std::int64_t _keyTime = Now();  // the service answers with the key of the player's last message
    std::deque<Json> _unread;
    Json _last;
};

}  // namespace Servers
