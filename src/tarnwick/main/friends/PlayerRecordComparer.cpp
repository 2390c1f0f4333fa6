#include "tarnwick/main/friends/PlayerRecordComparer.h"

#include "engine/runtime/Sort.h"

namespace Vornhelm::Tarnwick::Main::Friends {

namespace {

int Rank(const Brannic::BackendUser& user) {
    switch (user.GetOnlineStatus()) {
        case Brannic::OnlineStatus::StateOnline:
            return 2;
        case Brannic::OnlineStatus::StateAway:
            return 1;
        default:
            return 0;
    }
}

}  // namespace

int PlayerRecordComparer::Compare(const UserRef& friend1, const UserRef& friend2) {
    if (!friend1 || !friend2) return int(bool(friend1)) - int(bool(friend2));
    const int ranks = Rank(*friend1) - Rank(*friend2);
    return ranks != 0 ? ranks : friend1->Name().compare(friend2->Name());
}

void PlayerRecordComparer::SortDescending(std::vector<UserRef>& users) {
    Engine::Sort(users, [](const UserRef& a, const UserRef& b) { return Compare(b, a); });
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
