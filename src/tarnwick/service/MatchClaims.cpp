#include "tarnwick/service/MatchClaims.h"

#include <algorithm>
#include <chrono>
#include <memory>
#include <utility>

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

Task<> AskFor(ClaimRef claim) {
    constexpr int mostTries = 3;  // on a connection that stands
    constexpr auto pause = std::chrono::seconds(1);
    Json answer;
    for (int i = 0; i < mostTries && answer.IsNull() && IsSignedIn(); i++) {
        if (i > 0) co_await Delay(pause);
        if (IsSignedIn()) answer = co_await Skerrow::Instance()->Request(claim->message);
    }
    claim->isAsked = false;
    if (answer.IsNull() && !IsSignedIn()) co_return;  // it waits
    const bool isHis = std::erase(Current().open, claim) > 0;  // he may have changed the account
    if (answer.IsNull() && isHis) ServiceDialogs::ShowNotice(int(Notice::NotStored));
    claim->answer.TrySetResult(answer);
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
    AskForAll();
    return claim->answer.GetTask();
}

bool MatchClaims::AreWaiting() {
    return !IsSignedIn() && std::ranges::any_of(Current().open, [](const ClaimRef& claim) {
        return claim->message.At(Key::Kind).AsText() != Request::MatchStats;
    });
}

void MatchClaims::OnSignedIn() {
    AskForAll();  // before the next match: the service gives nothing for earlier ones
    // Who signs in counts as back in the menu. A match may go on, or have begun without the service.
    if (ServiceScreens::LeaveMatch) TellOfMatch();
}

void MatchClaims::Drop() {
    for (const ClaimRef& claim : std::exchange(Current().open, {})) claim->answer.TrySetResult(nullptr);
}

}  // namespace Vornhelm::Tarnwick
