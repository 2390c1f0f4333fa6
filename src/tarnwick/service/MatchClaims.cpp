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
    std::string match;  // the room of the latest match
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

// --- Storage: the game may end before the connection is back ---

/// The waiting claims by player ID, as the messages that request them.
PreferenceStore& ClaimStore() {
    static PreferenceStore& store = *new PreferenceStore(Device::Current().dataFolder / "earned.json");
    return store;
}

/// Returns an empty text until the service has sent the ID once.
std::string PlayerId() {
    const Ref<Skerrow> service = Skerrow::Instance();
    const Json* const id = service ? service->Profile().Data().Find(ServiceProtocol::Profile::Id) : nullptr;
    return id && id->IsText() ? id->AsText() : "";
}

void StoreClaims() {
    const std::string player = PlayerId();
    if (player.empty()) return;
    JsonList messages;
    for (const ClaimRef& claim : Current().open) messages.push_back(claim->message);
    if (messages.empty()) {
        ClaimStore().Delete(player);
    } else {
        ClaimStore().Set(player, Json(std::move(messages)).Write());
    }
    Guard("storing what a match has earned", [] { ClaimStore().Save(); });
}

void LoadClaims() {
    const std::string player = PlayerId();
    if (!Current().open.empty() || !ClaimStore().Has(player)) return;
    const Json messages = Json::Parse(ClaimStore().Get(player));
    for (const Json& message : messages.AsList()) {
        Current().open.push_back(
            std::make_shared<OpenClaim>(OpenClaim{.message = message.AsMap(), .answer = {}}));
    }
}

// --- Asking ---

Task<> AskFor(ClaimRef claim) {
    constexpr int maxTries = 3;  // while connected
    constexpr auto pause = std::chrono::seconds(1);
    Json answer;
    for (int i = 0; i < maxTries && answer.IsNull() && IsSignedIn(); i++) {
        if (i > 0) co_await Delay(pause);
        if (IsSignedIn()) answer = co_await Skerrow::Instance()->Request(claim->message);
    }
    claim->isAsked = false;
    if (answer.IsNull() && !IsSignedIn()) {  // it waits for the next sign-in
        StoreClaims();
        co_return;
    }
    const bool wasOpen = std::erase(Current().open, claim) > 0;  // the player may have changed accounts
    if (answer.IsNull() && wasOpen) ServiceDialogs::ShowNotice(int(Notice::NotStored));
    claim->answer.TrySetResult(answer);
    // Update the file once for all of them: the service gives nothing twice, even if it is asked again.
    if (Current().open.empty() && ClaimStore().Has(PlayerId())) StoreClaims();
}

void AskForAll() {
    if (!IsSignedIn()) return;
    for (const ClaimRef& claim : std::vector(Current().open)) {
        if (!std::exchange(claim->isAsked, true)) Detach(AskFor(claim));
    }
}

void ReportMatch() {
    if (!IsSignedIn() || Current().match.empty()) return;
    Skerrow::Instance()->Send(JsonMap{{Key::Kind, Request::EnterMatch}, {Key::Value, Current().match}});
}

}  // namespace

void MatchClaims::EnterMatch(const std::string& room) {
    Current().match = room;
    ReportMatch();
}

Task<Json> MatchClaims::Claim(JsonMap message) {
    if (!Current().match.empty()) message.Set(Key::Room, Current().match);
    const auto claim = std::make_shared<OpenClaim>(OpenClaim{.message = std::move(message), .answer = {}});
    Current().open.push_back(claim);
    if (!IsSignedIn()) StoreClaims();
    AskForAll();
    return claim->answer.GetTask();
}

bool MatchClaims::HasPending() {
    return !IsSignedIn() && std::ranges::any_of(Current().open, [](const ClaimRef& claim) {
        return claim->message.At(Key::Kind).AsText() != Request::MatchStats;
    });
}

void MatchClaims::OnSignedIn() {
    Guard("what an earlier match has earned", [] { LoadClaims(); });
    AskForAll();  // before ReportMatch: the service gives nothing for earlier matches
    // Signing in counts as being back in the menu. But a match may continue, or have started without the
    // service.
    if (ServiceScreens::LeaveMatch) ReportMatch();
}

void MatchClaims::Drop() {
    for (const ClaimRef& claim : std::exchange(Current().open, {})) claim->answer.TrySetResult(nullptr);
}

}  // namespace Vornhelm::Tarnwick
