#pragma once

#include "engine/scene/Asset.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// The game's settings for the room service: assets/Settings/ServiceSettings.yaml. The host is that of all
/// services, see ServiceAddress.
class ServiceSettings : public Asset {
    REFLECTED(ServiceSettings, Asset)

  public:
    static const AssetRef<ServiceSettings>& Instance();

    /// The service's only region, as one of the codes that the game has names for.
    const std::string& RegionCode() const { return _regionCode; }
    const std::string& RoomApplicationId() const { return _roomApplicationId; }

  private:
    std::string _regionCode = "fra";
    std::string _roomApplicationId;
};

}  // namespace Vornhelm::Tarnwick
