#pragma once

#include <array>

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// The room server of a region.
class RegionInfo {
  public:
    RegionInfo(std::string code, std::string address, std::string fallbackAddress)
        : _address(std::move(address)),
          _code(std::move(code)),
          _fallbackAddress(std::move(fallbackAddress)) {}

    const std::string& Address() const { return _address; }
    const std::string& Code() const { return _code; }
    /// The address to try if the connection to the first one fails.
    const std::string& FallbackAddress() const { return _fallbackAddress; }
    std::string ToString() const {
        return Format("address {0}, code {1}, fallback {2}", _address, _code, _fallbackAddress);
    }

  private:
    std::string _address, _code, _fallbackAddress;
};
/// Compared by identity.
using RegionRef = std::shared_ptr<const RegionInfo>;

/// The regions of the room service, and the one that the player has chosen.
class RegionCatalog {
  public:
    /// The codes of the regions that the game has names for.
    static constexpr std::array<const char*, 6> Codes{"fra", "msk", "nyc", "sfo", "mia", "tok"};

    static const std::vector<RegionRef>& Regions();
    /// Returns null if no region has this code.
    static RegionRef FindByCode(const std::string& code);
    /// Returns the region in the game settings, or null if none is chosen or it no longer exists.
    static RegionRef SelectedRegion();
    /// Returns the region's name in the player's language, or its code if it has none.
    static std::string LocalizedName(const RegionRef& region);
    /// Stores the choice in the game settings.
    static Routine SaveRoutine(RegionRef region);
};

}  // namespace Vornhelm::Tarnwick
