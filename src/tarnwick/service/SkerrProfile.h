#pragma once

#include <string_view>

#include "engine/data/Json.h"

namespace Vornhelm::Tarnwick {

/// What the service keeps about the player, as it sent it: a tree of maps, lists and values.
///
///     profile.GetValue("inventory/currencies").AsList()
///
/// Its keys are those of ServiceProtocol::Profile.
class SkerrProfile {
  public:
    /// The root. Who changes a map or list in here changes the profile.
    Engine::JsonMap& Data() { return _data.AsMap(); }
    /// Something that is no map raises InvalidCastError.
    void SetAll(const Engine::Json& data);
    /// SetAll has been called.
    bool IsLoaded() const { return _isLoaded; }

    /// Follows the path's keys from the root. A key that is missing is passed over, so a missing entry reads
    /// as the map in which it should stand.
    Engine::Json GetValue(std::string_view path) const;

  private:
    Engine::Json _data = Engine::JsonMap();
    bool _isLoaded = false;
};

}  // namespace Vornhelm::Tarnwick
