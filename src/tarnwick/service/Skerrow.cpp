#include "tarnwick/service/Skerrow.h"

#include <random>

#include "engine/runtime/Journal.h"
#include "engine/scene/Clock.h"
#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/room/RoomAdmission.h"
#include "tarnwick/service/MatchClaims.h"
#include "tarnwick/service/ServiceClock.h"
#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

using namespace ServiceProtocol;

namespace {

/// Lets the room client ask the service whether the player may stay in a room.
class Admission : public RoomAdmission {
    Task<std::optional<int32_t>> Ask(std::string userId, std::string roomName) override {
        constexpr int isId = 1;
        if (!Skerrow::Instance()) co_return std::nullopt;
        const Json answer = co_await Skerrow::Instance()->Request(JsonMap{
            {Key::Kind, Request::Admit}, {Key::Player, userId}, {Key::Room, roomName}, {Key::Flag, isId}});
        const Json* const result = answer.IsMap() ? answer.AsMap().Find(Key::Result) : nullptr;
        if (!result) co_return std::nullopt;
        co_return result->ToInt32();
    }
};

/// Set when the connection is lost during a search: the game reconnects silently until this time.
std::optional<std::chrono::steady_clock::time_point> resumeEnd;

Task<> After(std::chrono::milliseconds time, std::function<void()> action) {
    co_await Delay(time);
    action();
}

/// Whether the message spends money or items.
bool IsTrade(const JsonMap& message) {
    const std::string& kind = message.At(Key::Kind).AsText();
    return kind == Request::BuyItem || kind == Request::OpenItem || kind == Request::CraftItems ||
           kind == Request::Exchange;
}

bool HasBothMarkers(const std::string& text) {
    return std::ranges::all_of(FrameMarkers,
                               [&](const char* marker) { return text.find(marker) != std::string::npos; });
}

}  // namespace

FIELDS(Skerrow)

void Skerrow::WhenCreated() {
    if (_instance) {
        Destroy(GetObject());
        return;
    }
    GetObject()->KeepAcrossScenes();
    _instance = this;
    RoomAdmission::Current() = std::make_shared<Admission>();
}

void Skerrow::WhenDestroyed() {
    if (_instance.Get() != this) return;
    _instance = nullptr;
    std::exchange(_socket, nullptr)->Abort();
    _session->EndRequests();
}

void Skerrow::EachFrame() {
    // While the game stood still, as during a phone call, nobody read what arrived.
    const std::chrono::duration<float> pause(Engine::Clock::UnscaledFrameTime() - Engine::Clock::FrameTime());
    const auto unread = std::chrono::duration_cast<Clock::duration>(pause);
    if (_session->loginEnd) *_session->loginEnd += unread;
    for (auto& [id, request] : _session->requests) request.end += unread;

    const auto now = Clock::now();
    bool isLost = _session->loginEnd && now > *_session->loginEnd;
    if (isLost) _session->loginEnd.reset();
    for (auto& [id, request] : _session->requests) {
        if (now <= request.end) continue;
        isLost = isLost || request.isTrade;
        if (!request.isTrade && request.answer.TrySetResult(nullptr)) _session->requests.Remove(id);
    }
    if (isLost) _socket->Abort();  // its receive then fails, as on any lost connection
}

// --- The connection ---

void Skerrow::Connect() {
    const auto former = std::exchange(_session, std::make_shared<Session>());
    _session->handlerGroups = CreateHandlerGroups();
    former->EndRequests();

    const AccountCredential account = AccountCredential::Load().value_or(AccountCredential());
    const bool isSameAccount = account == _account;
    _account = account;
    if (isSameAccount) {
        // Keep the old data until it arrives again: a running match looks up the player's items at any time.
        _session->profile.Data() = former->profile.Data();
        _session->config.Data() = former->config.Data();
    } else {
        MatchClaims::Drop();
        ServiceScreens::MissedInvites.clear();
        ServiceScreens::MissedRoom = nullptr;
        ServiceScreens::Drafts.clear();
    }
    if (IsConnected() && isSameAccount) {
        Login();
    } else if (_socket->GetState() != WebSocketClient::State::Opening) {
        Close();
        Detach(Run(_socket));
    }
}

bool Skerrow::IsConnected() const {
    return _socket && _socket->IsOpen();
}

bool Skerrow::IsSignedIn() const {
    return IsConnected() && _isScrambling && !_session->isRefused && _session->profile.IsLoaded();
}

void Skerrow::Close() {
    _isScrambling = false;
    _pieceBuffer.clear();
    const Socket former = std::exchange(_socket, std::make_shared<WebSocketClient>());
    if (former->IsOpen()) {
        Detach(former->CloseAsync());
    } else {
        former->Abort();
    }
}

/// Runs as long as its socket is the game's current one.
Task<> Skerrow::Run(Socket socket) {
    std::optional<std::string> why = LocalizationTerms::Service::Text1();
    try {
        co_await socket->OpenAsync(ServiceAddress::Current().WebSocket());
        if (socket == _socket) {
            const auto seconds = socket->HostTime();
            ServiceClock::Set(seconds ? std::optional(*seconds * 1000) : std::nullopt);
            Login();
        }
        while (socket == _socket && socket->IsOpen()) {
            const WebSocketClient::Received piece = co_await socket->ReceiveAsync();
            if (socket != _socket) co_return;
            if (piece.isClose) break;
            Guard("a message of the service", [&] { TakePiece(piece.text); });
        }
    } catch (const CertificateDateError& error) {
        Journal::Info(error.Message());
        why = LocalizationTerms::Service::WrongTime();
    } catch (const CertificateError& error) {
        Journal::Info(error.Message());
        why = LocalizationTerms::Service::Distrusted();
    } catch (const Error& error) {
        Journal::Info(error.Message());
    }
    if (socket == _socket) Reconnect(why);
}

void Skerrow::Reconnect(const std::optional<std::string>& why) {
    Close();
    _session->EndRequests();
    _session->loginEnd.reset();
    // A match reconnects by itself.
    const bool isInMatch = bool(ServiceScreens::LeaveMatch);
    if (isInMatch || _session->isRefused) return;
    if (ServiceScreens::IsSearching() && _session->profile.IsLoaded()) {
        constexpr auto resumeTimeout = std::chrono::seconds(10);
        if (!resumeEnd) resumeEnd = Clock::now() + resumeTimeout;
        // The profile stays as it is until the service sends it again, so that the menu can continue.
        const auto runAgain = [self = Ref<Skerrow>(this), socket = _socket] {
            if (self && socket == self->_socket) Detach(self->Run(socket));
        };
        if (Clock::now() < *resumeEnd) return Detach(After(std::chrono::milliseconds(500), runAgain));
    }
    resumeEnd.reset();
    ServiceDialogs::ShowConnectionLost(why);
}

void Skerrow::Login() {
    _session->loginEnd = Clock::now() + Timeouts.login;
    _keyTime = ServiceClock::Now() / 1000;
    if (_isScrambling) {
        Send(JsonMap{{Key::Kind, Request::Login}, {Key::Login, _account.LoginText()}});
    } else {
        SendText(_account.LoginText());
    }
}

void Skerrow::Send(JsonMap message) {
    if (!IsConnected()) return;
    if (_isScrambling) {
        _keyTime = ServiceClock::Now() / 1000;
        SendText(Fudge(_account.token, _keyTime).Encode(message));
    } else {
        Journal::Error("a message was not sent: the service has not accepted the login yet");
    }
}

void Skerrow::SendText(std::string text) {
    // The next receive reports a lost connection.
    static_cast<void>(_socket->SendAsync(std::move(text)));
}

Task<Json> Skerrow::Request(JsonMap message) {
    if (!IsConnected() || !_isScrambling) co_return nullptr;
    static std::minstd_rand random{std::random_device()()};
    std::uniform_int_distribution ids(100'000, 999'998);
    std::string id;
    do {
        id = std::to_string(ids(random));
    } while (_session->requests.Contains(id));
    message.Set(Key::Request, id);

    const TaskSource<Json> answer;
    // Wait twice as long for a message to another player, because players write it again if it fails. By
    // then, it has either arrived or never will.
    const bool isMessage = message.At(Key::Kind).AsText() == Request::Send;
    const Clock::time_point end = Clock::now() + (isMessage ? 2 : 1) * Timeouts.answer;
    _session->requests.Add(id, PendingRequest{answer, end, IsTrade(message)});
    Send(std::move(message));
    co_return co_await answer.GetTask();
}

void Skerrow::Session::EndRequests() {
    for (const auto& [id, request] : std::exchange(requests, {})) {
        request.isTrade ? request.answer.TrySetCancelled() : request.answer.TrySetResult(nullptr);
    }
}

// --- Incoming messages ---

void Skerrow::TakePiece(const std::string& text) {
    if (const auto alert = TryParse<int32_t>(text)) {
        _session->loginEnd.reset();
        _session->isRefused = true;
        const bool isNoAccount =
            Alert(*alert) == Alert::LoginRefused || Alert(*alert) == Alert::TooManyAccounts;
        if (isNoAccount) AccountCredential::GoBackToOwn();
        ServiceDialogs::ShowErrorDialog(*alert);
        return;
    }
    _isScrambling = true;

    // A complete frame discards what is left of an incomplete one.
    _pieceBuffer = HasBothMarkers(text) ? text : _pieceBuffer + text;
    if (!HasBothMarkers(_pieceBuffer)) return;
    std::string frame = std::exchange(_pieceBuffer, {});
    for (const char* const marker : FrameMarkers) frame = Replace(frame, marker, "");
    DispatchMessage(Unscramble(frame));
}

Json Skerrow::Unscramble(const std::string& frame) const {
    constexpr std::int64_t skew = Fudge::ClockSkew;
    const std::int64_t now = ServiceClock::Now() / 1000;
    // Start with the key that the service should have used: a wrong one may give a message with a few wrong
    // characters.
    for (const std::int64_t time : {std::clamp(_keyTime, now - skew, now + skew), now - skew, now + skew}) {
        Json message = Fudge(_account.token, time).Get(frame);
        if (!message.IsNull()) return message;
    }
    return nullptr;
}

void Skerrow::DispatchMessage(const Json& message) {
    const Json* const kind = message.AsMap().Find(Key::Kind);
    if (kind && kind->IsText() && kind->AsText() == Kind::Batch) {
        for (const auto& [key, entry] : message.AsMap()) {
            // If one fails, the others are still handled.
            if (TryParse<int32_t>(key)) Guard("a message of the service", [&] { RouteMessage(entry); });
        }
    }
    RouteMessage(message);
}

void Skerrow::RouteMessage(const Json& message) {
    const JsonMap& fields = message.AsMap();
    if (const Json* const id = fields.Find(Key::Request)) {
        if (const PendingRequest* const request = _session->requests.Find(id->AsText())) {
            request->answer.TrySetResult(fields.Contains(Key::Failed) ? Json() : message);
            _session->requests.Remove(id->AsText());
        }
    }
    const auto parts = Split(fields.At(Key::Kind).AsText(), "_");
    const auto session = _session;  // a handler may reconnect
    if (const auto* const group = session->handlerGroups.Find(parts[0])) {
        (*group)->Handle(parts.size() > 1 ? std::optional(parts[1]) : std::nullopt, message);
    }
    if (!_session->profile.IsLoaded() || !std::exchange(_session->loginEnd, {})) return;
    resumeEnd.reset();
    MatchClaims::OnSignedIn();
}

}  // namespace Vornhelm::Tarnwick
