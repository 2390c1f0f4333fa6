#include "Bot.h"

#include <set>
#include <sstream>
#include <unordered_map>

namespace Realtime::Testing {

Bot::Bot(std::unique_ptr<Link> link, const std::string& userId, unsigned seed)
    : player(std::move(link), userId), _random(seed) {
    player.onCallback = [this](RoomCallbackKind kind) {
        if (kind != RoomCallbackKind::RoomJoined) return;
        player->SetMessageQueueRunning(false);  // as the match does while it loads
        const std::int32_t actorNumber = player->LocalPlayer()->ActorNumber();
        if (std::exchange(_actorNumber, actorNumber) == actorNumber) return;
        // The bot is a new player now: the old one's objects are gone.
        _joinedAt = player->ServerTimestamp();
        _body = nullptr;
        _destroyed.clear();
        player.callLog.clear();
    };
}

void Bot::Update() {
    player->Update();
    if (Chance(1)) player->SetMessageQueueRunning(true);
    if (player->ConnectionState() == ConnectionState::Disconnected) {
        if (!player->ReconnectAndRejoin()) player->ConnectUsingSettings("1");
    } else if (player->IsConnected() && !player->InRoom()) {
        RoomOptions options;
        options.playerTimeToLive = 25000;
        player->JoinOrCreateRoom("room", options, {});  // refused while a request is in progress
    }
}

void Bot::Destroy(View& view) {
    // Keep the first time: the object may have come back.
    _destroyed.emplace(view.ViewId(), player.lastCallAt);
    player->Destroy(view);
}

void Bot::CallOn(View* view) {
    if (!view || view->ViewId() == 0) return;
    const bool isBuffered = Number(2) == 0;
    player->Call(*view, isBuffered ? "buffered" : "plain",
                 {_actorNumber * 100000 + ++_lastCall, view->Owner(), Engine::Bytes(size_t(Number(5)))},
                 isBuffered);
}

void Bot::Act() {
    if (_actorNumber == 0) return;
    const PlayerRef& self = player->LocalPlayer();
    if (Chance(1)) player->SetPlayerProperties(self, {{"kills", Number(100)}, {"mvpCount", 0}});
    if (Chance(0.5))
        player->SetPlayerProperties(self, {{"team", Number(2) ? Value(std::uint8_t(1)) : Value()}});
    if (Chance(0.1)) player->SetNickName("Player " + std::to_string(Number(100)));
    if (_body && Chance(0.3)) Destroy(*std::exchange(_body, nullptr));
    if (!_body && Chance(2)) {
        _body = player.Make("Body", {Number(1000)});
        if (_body) _body->SetStreaming(true);
    }
    if (Chance(1)) CallOn(_body);
    if (Chance(4) && player->InRoom()) {
        std::vector<View*> views;
        for (std::int32_t owner = 0; owner <= 10; ++owner) {
            for (std::int32_t n = 1; n < 40; ++n) {
                if (View* view = player->FindView(owner * MaxViewIds + n)) views.push_back(view);
            }
        }
        if (!views.empty()) CallOn(views[size_t(Number(int(views.size())))]);
    }
    if (player->IsMaster()) RunRoom();
}

void Bot::RunRoom() {
    if (!player->FindView(1) && !player->HasWaitingEvents() && player->CurrentRoom()->players.size() == 1) {
        player.MakeForRoom("Manager");  // stays for good
    }
    if (Chance(1))
        player->SetRoomProperties({{"round", Number(1000)}, {"win", MakeTable({{"team", Number(2)}})}});
    if (Chance(0.3)) player->SetRoomProperties({{"win", nullptr}});
    const auto& players = player->CurrentRoom()->players;
    const PlayerRef& other = players[size_t(Number(int(players.size())))];
    if (Chance(0.5)) player->SetPlayerProperties(other, {{"mvpCount", Number(100)}});
    if (Chance(0.2)) player.MakeForRoom("Extra", {Number(1000)});
    for (std::int32_t n = 2; n < 40; ++n) {
        View* view = player->FindView(n);
        if (view && Chance(0.1)) player->RemoveBufferedCalls(*view);
        if (view && Chance(0.1)) Destroy(*view);
    }
}

Bot::Report Bot::MakeReport() const {
    Report report{_actorNumber, _joinedAt, _destroyed, player.callLog, player.State()};
    // An object that this client was not allowed to destroy comes back and gets its buffered calls again.
    for (const auto& [view, time] : _destroyed) {
        std::set<std::string> known;
        std::erase_if(report.calls[view],
                      [&](const std::string& call) { return !known.insert(call).second; });
    }
    return report;
}

std::string Bot::Report::Serialize() const {
    std::ostringstream out;
    out << actorNumber << ' ' << joinedAt << '\n';
    for (const auto& [view, time] : destroyed) out << "destroyed " << view << ' ' << time << '\n';
    for (const auto& [view, log] : calls) {
        for (const std::string& call : log) out << "call " << view << ' ' << call << '\n';
    }
    out << "state\n" << state;
    return out.str();
}

Bot::Report Bot::Report::Parse(const std::string& text) {
    std::istringstream in(text);
    Report report;
    in >> report.actorNumber >> report.joinedAt;
    for (std::string word; in >> word;) {
        if (word == "state") {
            in.ignore();
            report.state.assign(std::istreambuf_iterator<char>(in), {});
            break;
        }
        std::int32_t view;
        in >> view;
        in.ignore();
        std::string rest;
        std::getline(in, rest);
        if (word == "call") {
            report.calls[view].push_back(rest);
        } else {
            report.destroyed[view] = std::uint64_t(std::stoul(rest));
        }
    }
    return report;
}

namespace {

std::uint64_t TimeOf(const std::string& call) {
    return std::uint64_t(std::stoul(call.substr(call.rfind(' ') + 1)));
}

/// Returns why a client need not have a call that another one has, or null if it must have it.
const char* Excuse(const Bot::Report& client, std::int32_t view, const std::string& call) {
    const std::uint64_t time = TimeOf(call);
    const auto destroyed = client.destroyed.find(view);
    if (destroyed != client.destroyed.end() && time >= destroyed->second)
        return "destroyed the object before";
    // The manager's buffered calls are never removed, so everybody gets all of them.
    const bool isKept = view == 1 && call.starts_with("buffered");
    constexpr std::uint64_t clockError = 500;  // the clock is less accurate right after joining
    if (!isKept && time < client.joinedAt + clockError) return "came later";
    return nullptr;
}

/// Returns the calls that one client has received, but another one lacks or has in a different order.
std::string Missing(const Bot::Report& from, const Bot::Report& in) {
    std::string text;
    for (const auto& [view, log] : from.calls) {
        std::unordered_map<std::string, size_t> places;
        if (const auto other = in.calls.find(view); other != in.calls.end()) {
            for (size_t i = 0; i < other->second.size(); ++i) places[other->second[i]] = i + 1;
        }
        size_t last = 0;
        for (const std::string& call : log) {
            const auto place = places.find(call);
            if (place != places.end() && place->second > last) {
                last = place->second;
            } else if (place != places.end() || !Excuse(in, view, call)) {
                text += "player " + std::to_string(in.actorNumber) + " lacks, or has out of order, on view " +
                        std::to_string(view) + ": " + call + "\n";
            }
        }
    }
    return text;
}

}  // namespace

std::string Differences(const Bot::Report& a, const Bot::Report& b) {
    std::string text = Missing(a, b) + Missing(b, a);
    if (a.state != b.state) {
        text += "player " + std::to_string(a.actorNumber) + " has\n" + a.state + "but player " +
                std::to_string(b.actorNumber) + " has\n" + b.state;
    }
    return text.substr(0, 4000);
}

}  // namespace Realtime::Testing
