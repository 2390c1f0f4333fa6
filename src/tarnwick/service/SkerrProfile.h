#pragma once

#include <string_view>

#include "engine/data/Json.h"

namespace Vornhelm::Tarnwick {

/// The player's profile or the service's configuration: a tree of maps, lists and values.
///
///     profile.GetValue("inventory/currencies").AsList()
///
/// ServiceProtocol::Profile and ServiceProtocol::Config list the keys.
class SkerrProfile {
  public:
    /// The root. Changing a map or list in it changes the profile.
    Engine::JsonMap& Data() { return _data.AsMap(); }
    /// Throws InvalidCastError if the data is not a map.
    void SetAll(const Engine::Json& data);
    /// Whether SetAll has been called.
    bool IsLoaded() const { return _isLoaded; }

    /// Follows the path's keys from the root. Missing keys are skipped, so a missing entry returns the map
    /// that should contain it.
    Engine::Json GetValue(std::string_view path) const;

  private:
    Engine::Json _data = Engine::JsonMap();
    bool _isLoaded = false;
};

}  // namespace Vornhelm::Tarnwick
