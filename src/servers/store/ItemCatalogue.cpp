#include "servers/store/ItemCatalogue.h"

#include <algorithm>

namespace Servers {

namespace {

constexpr ItemDefinition Definitions[] = {
    {100, "MedalAssistanceBronze", 2, "Assistance"},
    {101, "MedalAssistanceSilver", 3, "Assistance"},
    {102, "MedalAssistanceGold", 4, "Assistance"},
    {103, "MedalAssistancePlatinum", 5, "Assistance"},
    {104, "MedalAssistanceBrilliant", 6, "Assistance"},
    {105, "MedalVeteran2018Bronze", 3, "Veteran2018"},
    {106, "MedalVeteran2018Silver", 4, "Veteran2018"},
    {107, "MedalVeteran2018Gold", 5, "Veteran2018"},
    {108, "MedalVeteran2018Platinum", 6, "Veteran2018"},
    {301, "OriginCase", 0, "Origin"},
    {401, "OriginBox", 0, "Origin"},
    {11001, "G22PixelCamouflage", 1, "Origin"},
    {11002, "G22Nest", 2, "Origin"},
    {13001, "P350Cyber", 2, "Origin"},
    {13002, "P350Savannah", 1, "Origin"},
    {15001, "DeagleCorsair", 4, "Origin"},
    {15002, "DeagleBlood", 3, "Origin"},
    {15003, "DeaglePredator", 5, "Origin"},
    {32001, "UMP45Cyberpunk", 3, "Origin"},
    {32002, "UMP45Pixel", 1, "Origin"},
    {35001, "P90Radiation", 2, "Origin"},
    {35002, "P90Ghoul", 3, "Origin"},
    {44001, "AKRSport", 2, "Origin"},
    {44002, "AKRTreasureHunter", 4, "Origin"},
    {45001, "AKR12Cyber", 3, "Origin"},
    {45002, "AKR12PixelCamouflage", 1, "Origin"},
    {46001, "M4Predator", 3, "Origin"},
    {46002, "M4Necromancer", 5, "Origin"},
    {46003, "M4Tiger", 4, "Origin"},
    {47001, "M16Camouflage", 1, "Origin"},
    {47002, "M16Winged", 4, "Origin"},
    {51001, "AWMSport", 2, "Origin"},
    {51002, "AWMPhoenix", 5, "Origin"},
    {62001, "SM1014Facet", 2, "Origin"},
    {62002, "SM1014Pathfinder", 3, "Origin"},
    {71001, "KnifeBlueBlood", 6, "Origin"},
    {71002, "KnifeMramor", 6, "Origin"},
    {71003, "KnifeScratch", 6, "Origin"},
    {71004, "KnifeUniverse", 6, "Origin"},
};

}  // namespace

std::span<const ItemDefinition> ItemCatalogue() {
    return Definitions;
}

const ItemDefinition* FindItemDefinition(std::int32_t id) {
    const auto* found = std::ranges::lower_bound(Definitions, id, {}, &ItemDefinition::id);
    return found != std::end(Definitions) && found->id == id ? found : nullptr;
}

}  // namespace Servers
