#include "tarnwick/core/ServiceSettings.h"

#include "tarnwick/core/ResourceLoader.h"

namespace Vornhelm::Tarnwick {

FIELDS(ServiceSettings, _regionCode, _roomApplicationId)

const AssetRef<ServiceSettings>& ServiceSettings::Instance() {
    static const auto* const settings =
        new AssetRef<ServiceSettings>(ResourceLoader::Load<ServiceSettings>("Settings/ServiceSettings"));
    return *settings;
}

}  // namespace Vornhelm::Tarnwick
