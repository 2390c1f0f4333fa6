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

    /// The code of the service's only region: one of RegionCatalog::Codes.
    const std::string& RegionCode() const { return _regionCode; }
    const std::string& RoomApplicationId() const { return _roomApplicationId; }

  private:
    std::string _regionCode = "fra";
    std::string _roomApplicationId;
};

}  // namespace Vornhelm::Tarnwick
