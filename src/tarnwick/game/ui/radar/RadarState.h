#pragma once

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game::Radar {

/// Where a player was, and when: in seconds of the room's clock for dead players, and in seconds of this
/// client's engine time for those who were lost from view.
struct RadarPlayerMark {
    Game::Team Team = Game::Team::None;
    double Time = 0;
    Vector3 Position;
};
using RadarPlayerMarks = OrderedMap<RoomPlayer, RadarPlayerMark>;

struct RadarWeaponMark {
    Inventory::WeaponId WeaponId{};
    Vector3 Position;
    bool Spotted = false;  // whether somebody in the team currently sees it
};

/// What a radar shows in one frame.
struct RadarState {
    RoomPlayers Teammates;  // alive, without the player whose radar it is
    RoomPlayers Spotted;    // enemies that the player's team sees
    RadarPlayerMarks Dead;
    RadarPlayerMarks LastSeen;
    std::vector<RadarWeaponMark> Weapons;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar
