#include "realtime/Player.h"

namespace Realtime {

Player::Player(std::int32_t actorNumber, bool isLocal, TableRef properties)
    : _actorNumber(actorNumber),
      _isLocal(isLocal),
      _properties(properties ? std::move(properties) : std::make_shared<Table>()) {
    _name = _properties->Get<std::string>(NameKey, {});
    _userId = _properties->Get<std::string>(UserIdKey, {});
}

TableRef Player::AllProperties() const {
    auto all = std::make_shared<Table>(*_properties);
    all->Set(NameKey, _name);
    all->Set(UserIdKey, _userId);
    return all;
}

}  // namespace Realtime
