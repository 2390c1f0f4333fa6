#pragma once

#include <cstdint>

#include "engine/runtime/Enum.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// Every item of the game. 100 to 199 are badges, 300 to 399 cases, 400 to 499 boxes; a skin's number is its
/// weapon's id times 1000 plus a running number. The names that players read are built from these names.
enum class InventoryItemId : int32_t {
    None = 0,
    MedalAssistanceBronze = 100,
    MedalAssistanceSilver = 101,
    MedalAssistanceGold = 102,
    MedalAssistancePlatinum = 103,
    MedalAssistanceBrilliant = 104,
    MedalVeteran2018Bronze = 105,
    MedalVeteran2018Silver = 106,
    MedalVeteran2018Gold = 107,
    MedalVeteran2018Platinum = 108,
    OriginCase = 301,
    OriginBox = 401,
    G22PixelCamouflage = 11001,
    G22Nest = 11002,
    P350Cyber = 13001,
    P350Savannah = 13002,
    UMP45Cyberpunk = 32001,
    UMP45Pixel = 32002,
    P90Radiation = 35001,
    P90Ghoul = 35002,
    DeagleCorsair = 15001,
    DeagleBlood = 15002,
    DeaglePredator = 15003,
    AKRSport = 44001,
    AKRTreasureHunter = 44002,
    AKR12Cyber = 45001,
    AKR12PixelCamouflage = 45002,
    M4Predator = 46001,
    M4Necromancer = 46002,
    M4Tiger = 46003,
    M16Camouflage = 47001,
    M16Winged = 47002,
    AWMSport = 51001,
    AWMPhoenix = 51002,
    SM1014Facet = 62001,
    SM1014Pathfinder = 62002,
    KnifeBlueBlood = 71001,
    KnifeMramor = 71002,
    KnifeScratch = 71003,
    KnifeUniverse = 71004,
};
ENUM_NAMES(InventoryItemId, None, MedalAssistanceBronze, MedalAssistanceSilver, MedalAssistanceGold,
           MedalAssistancePlatinum, MedalAssistanceBrilliant, MedalVeteran2018Bronze, MedalVeteran2018Silver,
           MedalVeteran2018Gold, MedalVeteran2018Platinum, OriginCase, OriginBox, G22PixelCamouflage, G22Nest,
           P350Cyber, P350Savannah, UMP45Cyberpunk, UMP45Pixel, P90Radiation, P90Ghoul, DeagleCorsair,
           DeagleBlood, DeaglePredator, AKRSport, AKRTreasureHunter, AKR12Cyber, AKR12PixelCamouflage,
           M4Predator, M4Necromancer, M4Tiger, M16Camouflage, M16Winged, AWMSport, AWMPhoenix, SM1014Facet,
           SM1014Pathfinder, KnifeBlueBlood, KnifeMramor, KnifeScratch, KnifeUniverse)

}  // namespace Vornhelm::Tarnwick::Main::Inventory
