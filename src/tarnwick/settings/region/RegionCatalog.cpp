#include "tarnwick/settings/region/RegionCatalog.h"

#include <algorithm>

#include "tarnwick/core/ServiceAddress.h"
#include "tarnwick/core/ServiceSettings.h"
#include "tarnwick/settings/GameSettingsStore.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

using Settings::GameSettingsStore;

const std::vector<RegionRef>& RegionCatalog::Regions() {
    static const auto* const regions = [] {
        const std::string& host = ServiceAddress::Current().host;
        return new std::vector<RegionRef>{
            std::make_shared<const RegionInfo>(ServiceSettings::Instance()->RegionCode(), host, host)};
    }();
    return *regions;
}

RegionRef RegionCatalog::FindByCode(const std::string& code) {
    const auto found = std::find_if(Regions().begin(), Regions().end(),
                                    [&](const RegionRef& region) { return region->Code() == code; });
    return code.empty() || found == Regions().end() ? nullptr : *found;
}

RegionRef RegionCatalog::SelectedRegion() {
    return FindByCode(GameSettingsStore::Instance().Settings()->RegionCode);
}

std::string RegionCatalog::LocalizedName(const RegionRef& region) {
    using Names = LocalizationTerms::Category26;
    static constexpr std::array names{&Names::Text1, &Names::Text2, &Names::Text3,
                                      &Names::Text4, &Names::Text5, &Names::Text6};
    for (size_t i = 0; i < Codes.size(); i++) {
        if (region->Code() == Codes[i]) return names[i]().value_or(region->Code());
    }
    return region->Code();
}

Routine RegionCatalog::SaveRoutine(RegionRef region) {
    const auto settings = GameSettingsStore::Instance().Settings();
    settings->RegionCode = region->Code();
    co_yield GameSettingsStore::Instance().ApplySettingsRoutine(settings);
}

}  // namespace Vornhelm::Tarnwick
