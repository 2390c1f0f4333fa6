#include "tarnwick/service/MatchClaims.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>

#include "engine/data/PreferenceStore.h"
#include "engine/runtime/Journal.h"
#include "engine/system/Device.h"
#include "tarnwick/service/ServiceDialogs.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/service/Skerrow.h"

namespace Vornhelm::Tarnwick {

using namespace ServiceProtocol;

namespace {

struct OpenClaim {
    JsonMap message;
    TaskSource<Json> answer;
    bool isAsked = false;
};
using ClaimRef = std::shared_ptr<OpenClaim>;

struct Claims {
    std::string match;  // the room of the latest
    std::vector<ClaimRef> open;
};
Claims& Current() {
    static auto& claims = *new Claims;
    return claims;
}

bool IsSignedIn() {
    const Ref<Skerrow> service = Skerrow::Instance();
    return service && service->IsSignedIn();
}

// --- The game may end before the connection is back ---

/// What waits, by the player's id: the messages with which it is asked for.
PreferenceStore& Kept() {
    static PreferenceStore& store = *new PreferenceStore(Device::Current().dataFolder / "earned.json");
    return store;
}

/// Empty until the service has said it once.
std::string PlayerId() {
    const Ref<Skerrow> service = Skerrow::Instance();
    const Json* const id = service ? service->Profile().Data().Find(ServiceProtocol::Profile::Id) : nullptr;
    return id && id->IsText() ? id->AsText() : "";
}

void Keep() {
    const std::string player = PlayerId();
    if (player.empty()) return;
    JsonList messages;
    for (const ClaimRef& claim : Current().open) messages.push_back(claim->message);
    if (messages.empty()) {
        Kept().Delete(player);
    } else {
        Kept().Set(player, Json(std::move(messages)).Write());
    }
    Guard("keeping what a match has earned", [] { Kept().Save(); });
}

void Recall() {
    const std::string player = PlayerId();
    if (!Current().open.empty() || !Kept().Has(player)) return;
    const Json messages = Json::Parse(Kept().Get(player));
    for (const Json& message : messages.AsList()) {
        Current().open.push_back(
            std::make_shared<OpenClaim>(OpenClaim{.message = message.AsMap(), .answer = {}}));
    }
}

// --- Asking ---

Task<> AskFor(ClaimRef claim) {
    constexpr int mostTries = 3;  // on a connection that stands
    constexpr auto pause = std::chrono::seconds(1);
    Json answer;
    for (int i = 0; i < mostTries && answer.IsNull() && IsSignedIn(); i++) {
        if (i > 0) co_await Delay(pause);
        if (IsSignedIn()) answer = co_await Skerrow::Instance()->Request(claim->message);
    }
    claim->isAsked = false;
    if (answer.IsNull() && !IsSignedIn()) {  // it waits
        Keep();
        co_return;
    }
    const bool isHis = std::erase(Current().open, claim) > 0;  // he may have changed the account
    if (answer.IsNull() && isHis) ServiceDialogs::ShowNotice(int(Notice::NotStored));
    claim->answer.TrySetResult(answer);
    // Once for all of them: what is asked for a second time is not given twice.
    if (Current().open.empty() && Kept().Has(PlayerId())) Keep();
}

void AskForAll() {
    if (!IsSignedIn()) return;
    for (const ClaimRef& claim : std::vector(Current().open)) {
        if (!std::exchange(claim->isAsked, true)) Detach(AskFor(claim));
    }
}

void TellOfMatch() {
    if (!IsSignedIn() || Current().match.empty()) return;
    Skerrow::Instance()->Send(JsonMap{{Key::Kind, Request::EnterMatch}, {Key::Value, Current().match}});
}

}  // namespace

void MatchClaims::EnterMatch(const std::string& room) {
    Current().match = room;
    TellOfMatch();
}

Task<Json> MatchClaims::Claim(JsonMap message) {
    if (!Current().match.empty()) message.Set(Key::Room, Current().match);
    const auto claim = std::make_shared<OpenClaim>(OpenClaim{.message = std::move(message), .answer = {}});
    Current().open.push_back(claim);
    if (!IsSignedIn()) Keep();
    AskForAll();
    return claim->answer.GetTask();
}

bool MatchClaims::AreWaiting() {
    return !IsSignedIn() && std::ranges::any_of(Current().open, [](const ClaimRef& claim) {
        return claim->message.At(Key::Kind).AsText() != Request::MatchStats;
    });
}

void MatchClaims::OnSignedIn() {
    Guard("what an earlier match has earned", [] { Recall(); });
    AskForAll();  // before the next match: the service gives nothing for earlier ones
    // Who signs in counts as back in the menu. A match may go on, or have begun without the service.
    if (ServiceScreens::LeaveMatch) TellOfMatch();
}

void MatchClaims::Drop() {
    for (const ClaimRef& claim : std::exchange(Current().open, {})) claim->answer.TrySetResult(nullptr);
}

}  // namespace Vornhelm::Tarnwick
