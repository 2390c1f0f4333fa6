#include "servers/players/PlayerServer.h"

#include <algorithm>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/TcpSocket.h"
#include "engine/runtime/Text.h"
#include "protocol/players/Fudge.h"
#include "realtime/sharing/TurnQueue.h"
#include "realtime/sharing/ViolationLog.h"
#include "servers/players/PlayerClient.h"
#include "servers/players/WebSocketServer.h"

namespace Servers {

using namespace Vornhelm::Tarnwick::ServiceProtocol;
using Engine::Json;
using Engine::JsonList;
using Engine::JsonMap;
using Engine::SteadyTime;
using Realtime::TurnQueue;
using Vornhelm::Tarnwick::Fudge;
using namespace std::chrono_literals;

namespace {

using Clock = std::chrono::steady_clock;

constexpr auto TickInterval = 1s;
constexpr auto PushInterval = 100ms;
constexpr std::int64_t ClockSkew = Fudge::ClockSkew;
constexpr size_t MaxHeldBack = 1 << 20;  // bytes

std::int64_t WallTime() {
    return std::chrono::system_clock::now().time_since_epoch() / 1s;
}

std::string TokenOf(const std::string& login) {
    return login.substr(0, login.find('\n'));
}

/// One connection.
struct Session {
    std::string address;  // at which the game has reached this service
    std::string network;  // where the game connects from
    Clock::time_point opened = Clock::now();
    std::int64_t openedTime = WallTime();
    /// Nullopt before the sign-in, and after another connection of the same player has taken over.
    std::optional<PlayerClient> player;
    /// The last login that was accepted. Messages are scrambled with its token.
    std::string login;
    std::int64_t keyTime = 0;  // the time whose key last fitted the game's messages

    int refusedLogins = 0;
    bool isSigningIn = false;
    std::deque<std::string> heldBack;  // messages that arrived during the sign-in
    size_t heldBackSize = 0;

    Clock::time_point pushedAt{};  // when the player was last notified of anything

    Engine::RateLimit messages{20, 60};
    Engine::RateLimit floods{200, 200};
    Engine::RateLimit warnings{1, 1};

    /// The time by the game's clock, which was set to this machine's when the connection opened. The game
    /// does not notice later changes of this machine's clock, and both need the same key.
    std::int64_t Now() const { return openedTime + (Clock::now() - opened) / 1s; }
};

/// Passes changes of the store, which come from any thread, to the service.
struct ChangeQueue {
    std::mutex mutex;
    std::vector<Change> changes;
    std::function<void()> wake;  // null once the service has ended
};

}  // namespace

/// Runs on the network's thread, apart from the constructor, the destructor, Port, ClientCount, Post, the
/// store's listener, and the work in the queues `_signIns` and `_disk`.
class PlayerServer::Service : public WebSocketServer::Handler {
  public:
    Service(Store& store, const Settings& settings)
        : _settings(settings), _world(store, settings.seed), _network(NetworkSettings(settings), *this) {
        _world.banned = {settings.banned.begin(), settings.banned.end()};
        _world.isInRoom = settings.isInRoom;
        _world.rewards.minMatchTime = settings.minMatchTime;
        if (const auto promotion = Engine::ReadFile(settings.assets / "Promotion.json")) {
            _promotion = Json::Parse(Engine::AsText(*promotion));
        }
        _changes->wake = [this] { _network.Post([this] { Announce(); }); };
        _listener = Engine::Action<const Change&>([queue = _changes](const Change& change) {
            std::lock_guard lock(queue->mutex);
            queue->changes.push_back(change);
            if (queue->changes.size() == 1 && queue->wake) queue->wake();
        });
        store.Changed.Add(_listener);
        _network.PostLater(TickInterval, [this] { Tick(); });
        _network.Start();
    }
    ~Service() override {
        _world.store.Changed.Remove(_listener);
        {
            std::lock_guard lock(_changes->mutex);
            _changes->wake = nullptr;
        }
        _network.Stop();
    }

    int Port() const { return _network.Port(); }
    int ClientCount() const { return _clientCount; }
    void Post(std::function<void()> work) { _network.Post(std::move(work)); }

    void KickFromMatch(AccountId player) {
        for (const AccountId other : _world.FellowPlayers(player)) {
            _world.pushQueue.Add(other, Group::Game, Name::Kick, {{Key::Id, std::to_string(player)}});
        }
        Announce();
    }

  private:
    using ClientId = WebSocketServer::ClientId;

    static WebSocketServer::Settings NetworkSettings(const Settings& settings);

    void OnOpened(ClientId client, const std::string& address, const std::string& network) override;
    void OnText(ClientId client, std::string text) override;
    void OnClosed(ClientId client) override;
    int PriorityOf(ClientId client) const override;

    // Signing in.
    void SignIn(ClientId client, const std::string& login);
    /// Continues with the answer that SignIn has found on another thread.
    void EndSignIn(ClientId client, const std::function<void()>& answer);
    /// Answers whether the account exists and the password is right, without signing in.
    void AnswerAccountQuestion(ClientId client, const std::string& login);
    void Accept(ClientId client, AccountId player, const std::string& login);
    void Refuse(ClientId client, Alert alert);
    void SignOut(Session& session);
    void Warn(ClientId client, Alert alert);

    // Messages.
    Json Decode(Session& session, const std::string& text) const;
    void Handle(ClientId client, Session& session, const JsonMap& message);
    void Send(ClientId client, const Session& session, const Json& message);
    /// Messages and alerts go through here, so that nobody is notified of what a power failure could undo.
    void SendWhenStored(ClientId client, std::optional<std::string> text);
    void Flush();
    JsonMap Configuration(const Session& session) const;
    /// Sends players what is queued for them: `asking` immediately, the others when it is their turn, and
    /// only about ten times per second.
    void Announce(AccountId asking = 0);
    void SendQueued(AccountId player);
    void Tick();

    const Settings _settings;
    PlayerWorld _world;
    Json _promotion = JsonMap();
    std::map<ClientId, Session> _sessions;
    std::map<AccountId, ClientId> _clients;          // of the signed-in players
    std::map<AccountId, Clock::time_point> _absent;  // when each disconnected player left
    std::atomic<int> _clientCount = 0;

    struct Frame {
        ClientId client;
        std::optional<std::string> text;  // nullopt closes the connection
    };
    void Send(std::vector<Frame> frames);
    std::vector<Frame> _unsent;  // waiting for the disk
    bool _isFlushing = false;

    std::shared_ptr<ChangeQueue> _changes = std::make_shared<ChangeQueue>();
    Engine::Action<const Change&> _listener;
    WebSocketServer _network;
    /// Passwords are slow to check on purpose. Half of the processors are left for those who play.
    TurnQueue _signIns{std::clamp(int(std::thread::hardware_concurrency()) / 2, 1, 8)};
    TurnQueue _disk{1};
};

WebSocketServer::Settings PlayerServer::Service::NetworkSettings(const Settings& settings) {
    if (!Engine::IsThisMachine(settings.host) && (settings.certificate.empty() || settings.key.empty())) {
        throw Engine::ArgumentError("the player service needs a certificate and its key to listen at " +
                                    settings.host + ": players send their passwords");
    }
    return {.host = settings.host,
            .port = settings.port,
            .certificate = settings.certificate,
            .key = settings.key,
            .files = {{"/banner.jpg", settings.assets / "Banner.jpg"},
                      {"/news.html", settings.assets / "News.html"}},
            .silence = settings.silence};
}

// --- Connections ---

void PlayerServer::Service::OnOpened(ClientId client, const std::string& address,
                                     const std::string& network) {
    _sessions[client].address = address;
    _sessions[client].network = network;
    ++_clientCount;
}

void PlayerServer::Service::OnClosed(ClientId client) {
    SignOut(_sessions.at(client));
    _sessions.erase(client);
    --_clientCount;
    Announce();
}

int PlayerServer::Service::PriorityOf(ClientId client) const {
    const auto session = _sessions.find(client);
    if (session == _sessions.end() || !session->second.player) return 0;
    return _world.store.Players().Get(session->second.player->Player()).match.empty() ? 1 : 2;
}

void PlayerServer::Service::Tick() {
    _network.PostLater(TickInterval, [this] { Tick(); });
    const auto now = Clock::now();
    for (const auto& [client, session] : _sessions) {
        const bool mayStay = session.isSigningIn || !session.login.empty();
        if (!mayStay && now - session.opened > _settings.timeToSignIn) _network.Close(client);
    }
    for (auto absent = _absent.begin(); absent != _absent.end();) {
        if (now - absent->second >= _settings.searchTimeout) _world.EndSearch(absent->first);
        if (now - absent->second < _settings.lobbyTimeout) {
            ++absent;
        } else {
            _world.RemoveAbsentPlayer(absent->first);
            absent = _absent.erase(absent);
        }
    }
    Announce();
}

// --- Signing in ---

void PlayerServer::Service::SignIn(ClientId client, const std::string& login) {
    Session& session = _sessions.at(client);
    if (_settings.refusal) return Warn(client, *_settings.refusal);
    if (const auto known = _world.store.Accounts().Recognise(login)) return Accept(client, *known, login);

    session.isSigningIn = true;
    _signIns.Add({session.network, std::uint64_t(client)}, [this, client, login, network = session.network] {
        std::function<void()> answer = [=, this] { _network.Close(client); };  // the game may try again
        std::chrono::milliseconds pause = AccountTable::PauseAfterRefusal;
        Engine::Guard("a sign-in", [&] {
            try {
                const auto player = _world.store.Accounts().SignIn(login, network);
                if (player) pause = {};
                answer = [=, this] {
                    player ? Accept(client, *player, login) : Refuse(client, Alert::LoginRefused);
                };
            } catch (const TooManyAccountsError& error) {
                Realtime::LogViolation(error.Message());
                answer = [=, this] { Refuse(client, Alert::TooManyAccounts); };
            } catch (const TooManyPasswordsError&) {
                answer = [=, this] { Refuse(client, Alert::TooManyPasswords); };
            }
        });
        _network.PostLater(pause,
                           [=, this] { _network.Post(client, [=, this] { EndSignIn(client, answer); }); });
    });
}

void PlayerServer::Service::AnswerAccountQuestion(ClientId client, const std::string& login) {
    if (_settings.refusal) return Warn(client, *_settings.refusal);
    Session& session = _sessions.at(client);
    session.isSigningIn = true;  // anything else that arrives has to wait, and is dropped in the end
    _signIns.Add({session.network, std::uint64_t(client)}, [this, client, login, network = session.network] {
        AccountAnswer answer = AccountAnswer::Unknown;
        const bool isDone = Engine::Guard("a question about an account", [&] {
            AccountTable& accounts = _world.store.Accounts();
            if (accounts.IsNew(login)) return;
            try {
                const bool isRight = accounts.SignIn(login, network).has_value();
                answer = isRight ? AccountAnswer::Right : AccountAnswer::WrongPassword;
            } catch (const TooManyPasswordsError&) {
                answer = AccountAnswer::TooManyPasswords;
            }
        });
        _network.Post([this, client, answer, isDone] {
            if (!_sessions.contains(client)) return;
            if (isDone) _network.Send(client, std::to_string(int(answer)));
            // Allow one question per connection, or guessing passwords would cost nothing.
            _network.Close(client);
        });
    });
}

void PlayerServer::Service::EndSignIn(ClientId client, const std::function<void()>& answer) {
    const auto found = _sessions.find(client);
    if (found == _sessions.end()) return;
    found->second.isSigningIn = false;
    found->second.heldBackSize = 0;
    const auto heldBack = std::exchange(found->second.heldBack, {});
    answer();
    for (const std::string& text : heldBack) {
        if (_sessions.contains(client)) OnText(client, text);
    }
}

void PlayerServer::Service::Refuse(ClientId client, Alert alert) {
    Warn(client, alert);
    if (++_sessions.at(client).refusedLogins >= AccountTable::MaxRefusals)
        SendWhenStored(client, std::nullopt);
}

void PlayerServer::Service::Warn(ClientId client, Alert alert) {
    SendWhenStored(client, std::to_string(int(alert)));
}

void PlayerServer::Service::SignOut(Session& session) {
    if (!session.player) return;
    const AccountId player = session.player->Player();
    session.player.reset();
    _clients.erase(player);
    _absent[player] = Clock::now();
    _world.Leave(player);
    _world.pushQueue.Forget(player);
}

void PlayerServer::Service::Accept(ClientId client, AccountId player, const std::string& login) {
    Session& session = _sessions.at(client);
    if (session.player && session.player->Player() != player) SignOut(session);
    const auto older = _clients.find(player);
    if (older != _clients.end() && older->second != client) {
        Warn(older->second, Alert::SignedInElsewhere);
        _sessions.at(older->second).player.reset();
    }
    _clients[player] = client;
    _absent.erase(player);
    if (session.login != login) session.keyTime = session.Now();  // until a message shows the key
    session.login = login;
    const bool isBackInMenu = session.player.has_value();
    if (!isBackInMenu) session.player.emplace(_world, player, session.network);

    Announce(player);
    _world.Enter(player, isBackInMenu);
    Send(client, session, Configuration(session));
    JsonMap profile = _world.records.Profile(player);
    profile.Set(Key::Kind, std::string(Group::Main) + "_" + Name::Profile);
    Send(client, session, profile);
    _world.pushQueue.Forget(player);
    Announce();
}

JsonMap PlayerServer::Service::Configuration(const Session& session) const {
    JsonMap configuration{{Key::Kind, std::string(Group::Main) + "_" + Name::Config},
                          {Config::Definitions, PlayerRecords::ItemDefinitions()}};
    for (const auto& [key, value] : _promotion.AsMap()) configuration.Set(key, value);
    for (const char* const key : {Config::Banner, Config::Link}) {
        // This service's own files are at the address at which the game has reached it.
        const Json* const place = configuration.Find(key);
        if (place && place->IsText() && place->AsText().starts_with('/')) {
            configuration.Set(key, session.address + place->AsText());
        }
    }
    return configuration;
}

// --- Messages ---

Json PlayerServer::Service::Decode(Session& session, const std::string& text) const {
    const std::string token = TokenOf(session.login);
    const std::int64_t now = session.Now();
    for (const std::int64_t time : {now, now - ClockSkew, now + ClockSkew}) {
        const Json message = Fudge(token, time).GetFromGame(text);
        if (message.IsNull()) continue;
        session.keyTime = time;
        return message;
    }
    return nullptr;
}

void PlayerServer::Service::Send(ClientId client, const Session& session, const Json& message) {
    // The game's clock may have moved on to the next key since its last message.
    const std::int64_t now = session.Now();
    const std::int64_t time = std::clamp(session.keyTime, now - ClockSkew, now + ClockSkew);
    const std::string text = Fudge(TokenOf(session.login), time).EncodeForGame(message);
    SendWhenStored(client, FrameMarkers[0] + text + FrameMarkers[1]);
}

void PlayerServer::Service::SendWhenStored(ClientId client, std::optional<std::string> text) {
    _unsent.push_back({client, std::move(text)});
    if (_isFlushing) return;
    if (!_world.store.IsFlushed()) return Flush();
    Send(std::exchange(_unsent, {}));
}

void PlayerServer::Service::Flush() {
    _isFlushing = true;
    const auto frames = std::make_shared<std::vector<Frame>>(std::exchange(_unsent, {}));
    _disk.Add({}, [this, frames] {
        const bool isStored = Engine::Guard("the players' store", [this] { _world.store.Flush(); });
        if (!isStored) {
            for (Frame& frame : *frames) frame.text.reset();  // closes the connection, which the game reports
        }
        _network.Post([this, frames] {
            Send(std::move(*frames));
            _isFlushing = false;
            if (!_unsent.empty()) Flush();
        });
    });
}

void PlayerServer::Service::Send(std::vector<Frame> frames) {
    for (auto& [client, text] : frames) {
        text ? _network.Send(client, std::move(*text)) : _network.Close(client);
    }
}

void PlayerServer::Service::OnText(ClientId client, std::string text) {
    const auto found = _sessions.find(client);
    if (found == _sessions.end()) return;  // the connection was lost while the message waited
    Session& session = found->second;
    if (!session.floods.Take(SteadyTime())) return _network.Close(client);
    if (session.isSigningIn) {
        session.heldBackSize += text.size();
        if (session.heldBackSize > MaxHeldBack) return _network.Close(client);
        session.heldBack.push_back(std::move(text));
        return;
    }
    if (session.login.empty() && text.starts_with('\n')) return AnswerAccountQuestion(client, text.substr(1));
    // The login arrives in plain text until the game has received its first message.
    if (session.login.empty() || text == session.login) return SignIn(client, text);

    const Json message = Decode(session, text);
    if (message.IsNull()) return _network.Close(client);
    const Json* const kind = message.AsMap().Find(Key::Kind);
    const Json* const login = message.AsMap().Find(Key::Login);
    if (kind && kind->IsText() && kind->AsText() == Request::Login && login && login->IsText()) {
        SignIn(client, login->AsText());
    } else if (session.player) {
        Handle(client, session, message.AsMap());
    }
}

void PlayerServer::Service::Handle(ClientId client, Session& session, const JsonMap& message) {
    const Json* const request = message.Find(Key::Request);
    const bool isRequest = request && request->IsText();
    std::optional<JsonMap> reply;
    if (session.messages.Take(SteadyTime())) {
        try {
            reply = session.player->Answer(message);
        } catch (const BadMessage& error) {
            Realtime::LogViolation("a player's message was dropped: " + error.Message());
        } catch (...) {
            Engine::Journal::Record(std::current_exception(), "a player's message");
            // For a request, the game reports the failure itself.
            if (!isRequest) session.player->Notify(Notice::NotStored);
        }
    } else if (session.warnings.Take(SteadyTime())) {
        session.player->Notify(Notice::TooManyRequests);
    }
    Announce(session.player->Player());
    if (!isRequest) return;
    if (!reply) reply = JsonMap{{Key::Failed, true}};
    reply->Set(Key::Kind, Kind::Reply);
    reply->Set(Key::Request, *request);
    Send(client, session, *reply);
}

void PlayerServer::Service::Announce(AccountId asking) {
    std::vector<Change> changes;
    {
        std::lock_guard lock(_changes->mutex);
        changes.swap(_changes->changes);
    }
    for (const Change& change : changes) _world.pushQueue.Add(change);
    if (asking != 0) SendQueued(asking);
    for (const AccountId player : _world.pushQueue.TakeListeners()) {
        const auto client = _clients.find(player);
        if (client == _clients.end() || player == asking) continue;
        const auto tell = [this, player, id = client->second] {
            _network.Post(id, [this, player] { SendQueued(player); });
        };
        const auto pause = _sessions.at(client->second).pushedAt + PushInterval - Clock::now();
        if (pause <= pause.zero()) {
            tell();
        } else {
            _network.PostLater(std::chrono::ceil<std::chrono::milliseconds>(pause), tell);
        }
    }
}

void PlayerServer::Service::SendQueued(AccountId player) {
    const auto client = _clients.find(player);
    if (client == _clients.end()) return;
    const JsonList messages = _world.pushQueue.Take(player);
    if (messages.empty()) return;
    Session& session = _sessions.at(client->second);
    session.pushedAt = Clock::now();
    Json message = messages[0];
    if (messages.size() > 1) {
        message = JsonMap{{Key::Kind, Kind::Batch}};
        for (size_t i = 0; i < messages.size(); ++i) message.AsMap().Set(std::to_string(i), messages[i]);
    }
    Send(client->second, session, message);
}

// --- The public interface ---

PlayerServer::PlayerServer(Store& store, const Settings& settings)
    : _service(std::make_unique<Service>(store, settings)) {}
PlayerServer::~PlayerServer() = default;

int PlayerServer::Port() const {
    return _service->Port();
}

int PlayerServer::ClientCount() const {
    return _service->ClientCount();
}

void PlayerServer::KickFromMatch(AccountId player) {
    _service->Post([service = _service.get(), player] { service->KickFromMatch(player); });
}

}  // namespace Servers
