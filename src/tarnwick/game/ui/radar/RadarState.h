#pragma once

#include "engine/runtime/OrderedMap.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/level/Team.h"
#include "tarnwick/room/RoomPlayer.h"

namespace Vornhelm::Tarnwick::Game::Radar {

/// Where a player was, and when: of the dead in seconds of the room, of those last seen in seconds of this
/// client's frames.
struct RadarPlayerMark {
    Game::Team Team = Game::Team::None;
    double Time = 0;
    Vector3 Position;
};
using RadarPlayerMarks = OrderedMap<RoomPlayer, RadarPlayerMark>;

struct RadarWeaponMark {
    Inventory::WeaponId WeaponId{};
    Vector3 Position;
    bool Spotted = false;  // somebody of the team sees it now
};

/// What a radar shows in one frame.
struct RadarState {
    RoomPlayers Teammates;  // alive, without the one whose radar it is
    RoomPlayers Spotted;    // enemies whom his team sees
    RadarPlayerMarks Dead;
    RadarPlayerMarks LastSeen;
    std::vector<RadarWeaponMark> Weapons;
};

}  // namespace Vornhelm::Tarnwick::Game::Radar
