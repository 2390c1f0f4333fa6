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

/// Lets the rooms ask whether they may be joined.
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

/// The connection was lost during a search. Until then it may come back before the player has to know.
std::optional<std::chrono::steady_clock::time_point> resumeEnd;

Task<> After(std::chrono::milliseconds time, std::function<void()> action) {
    co_await Delay(time);
    action();
}

/// Whether it changes what the player owns.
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
    // While the game stood still, as during a phone call, nobody read what came.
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
    if (isLost) _socket->Abort();  // its receive fails, like that of any connection that is lost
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
        // Until it comes anew: a match that goes on shows the player's items in each frame.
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

/// Lives as long as its socket is that of the game.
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
    // A match looks after the connection by itself.
    const bool isInMatch = bool(ServiceScreens::LeaveMatch);
    if (isInMatch || _session->isRefused) return;
    if (ServiceScreens::IsSearching() && _session->profile.IsLoaded()) {
        constexpr auto patience = std::chrono::seconds(10);
        if (!resumeEnd) resumeEnd = Clock::now() + patience;
        // The profile stays as it is until the service sends it anew: the menu goes on.
        const auto runAgain = [self = Ref<Skerrow>(this), socket = _socket] {
            if (self && socket == self->_socket) Detach(self->Run(socket));
        };
        if (Clock::now() < *resumeEnd) return Detach(After(std::chrono::milliseconds(500), runAgain));
    }
    resumeEnd.reset();
    ServiceDialogs::ShowConnectionLost(why);
}

void Skerrow::Login() {
    _session->loginEnd = Clock::now() + Patience.login;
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
        Journal::Error("a message was not sent: the service has not taken the login yet");
    }
}

void Skerrow::SendText(std::string text) {
    // A loss of the connection shows in the next receive.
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
    // A message that has failed is written again. Within twice the time it has come, or nothing comes any
    // more.
    const bool isMessage = message.At(Key::Kind).AsText() == Request::Send;
    const Clock::time_point end = Clock::now() + (isMessage ? 2 : 1) * Patience.answer;
    _session->requests.Add(id, PendingRequest{answer, end, IsTrade(message)});
    Send(std::move(message));
    co_return co_await answer.GetTask();
}

void Skerrow::Session::EndRequests() {
    for (const auto& [id, request] : std::exchange(requests, {})) {
        request.isTrade ? request.answer.TrySetCancelled() : request.answer.TrySetResult(nullptr);
    }
}

// --- What comes in ---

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

    // A complete frame drops what is left of an incomplete one.
    _pieceBuffer = HasBothMarkers(text) ? text : _pieceBuffer + text;
    if (!HasBothMarkers(_pieceBuffer)) return;
    std::string frame = std::exchange(_pieceBuffer, {});
    for (const char* const marker : FrameMarkers) frame = Replace(frame, marker, "");
    DispatchMessage(Unscramble(frame));
}

Json Skerrow::Unscramble(const std::string& frame) const {
    constexpr std::int64_t skew = Fudge::ClockSkew;
    const std::int64_t now = ServiceClock::Now() / 1000;
    // First the key that the service should have used. A wrong one may give a message with a few wrong
    // letters.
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
            // One that fails does not take the others along.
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
    const auto session = _session;  // a handler may connect anew
    if (const auto* const group = session->handlerGroups.Find(parts[0])) {
        (*group)->Handle(parts.size() > 1 ? std::optional(parts[1]) : std::nullopt, message);
    }
    if (!_session->profile.IsLoaded() || !std::exchange(_session->loginEnd, {})) return;
    resumeEnd.reset();
    MatchClaims::OnSignedIn();
}

}  // namespace Vornhelm::Tarnwick
