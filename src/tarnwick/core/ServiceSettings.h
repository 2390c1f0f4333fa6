#pragma once

#include "engine/scene/Asset.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Where the game finds its services: assets/Settings/ServiceSettings.yaml. As delivered, they are the local
/// ones.
class ServiceSettings : public Asset {
    REFLECTED(ServiceSettings, Asset)

  public:
    static const AssetRef<ServiceSettings>& Instance();

    /// The one region of the room service: one of the codes that the game has names for, and its host.
    const std::string& RegionCode() const { return _regionCode; }
    const std::string& RoomServer() const { return _roomServer; }
    const std::string& RoomApplicationId() const { return _roomApplicationId; }

    void SetRoomServer(std::string host) { _roomServer = std::move(host); }

  private:
    std::string _regionCode = "fra";
    std::string _roomServer = "127.0.0.1";
    std::string _roomApplicationId;
};

}  // namespace Vornhelm::Tarnwick
