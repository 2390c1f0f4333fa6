#include "realtime/View.h"

#include "realtime/Client.h"

namespace Realtime {

bool View::IsMine() const {
    if (!_client) return false;
    const PlayerRef& local = _client->LocalPlayer();
    if (OwnerActorNumber() == local->ActorNumber()) return true;
    const PlayerRef owner = _client->FindPlayer(OwnerActorNumber());
    return _client->IsMaster() && (!owner || owner->IsInactive());
}

bool View::SetGroup(std::uint8_t group) {
    if (!_client || OwnerActorNumber() != _client->LocalPlayer()->ActorNumber()) return false;
    if ((_group == 0) != (group == 0)) return false;
    _group = group;
    return true;
}

ObjectPool::~ObjectPool() {
    if (_client) _client->SetObjectPool(nullptr);
}

void View::Forget() {
    if (_client) _client->_views.Forget(*this);
}

}  // namespace Realtime
