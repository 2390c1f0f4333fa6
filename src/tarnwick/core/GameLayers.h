#pragma once

namespace Vornhelm::Tarnwick {

/// The layers of scene objects. GameLayers.cpp defines which of them collide, and which ones a cast without a
/// mask includes. Assets refer to layers by the names used here.
struct GameLayers {
    /// Ground and walls, for walking, spawning, planting and everything that falls.
    static constexpr int Level = 0;
    /// The arms and the weapon in first person.
    static constexpr int FirstPerson = 8;
    /// Detects the ground below the local player.
    static constexpr int ContactSensor = 9;
    static constexpr int DroppedWeapon = 10;
    /// The capsules that players move in. Bullets ignore them, and a planted bomb does not rest on them.
    static constexpr int Player = 11;
    /// Invisible walls around a level. They stop players and falling things, but not shots or lines of sight.
    static constexpr int Barrier = 12;
    /// A copy of the level with a tag for each surface: for bullets, footsteps and the sounds of falling
    /// things.
    static constexpr int ShotSurface = 14;
    /// The shapes that determine where a player is hit.
    static constexpr int Hitbox = 15;
    /// Boxes in walls that hide what is behind them.
    static constexpr int Occluder = 16;
    static constexpr int Ragdoll = 17;
    /// A volume around the camera: bullets that cross it are heard.
    static constexpr int NearMiss = 19;
    static constexpr int AmbienceZone = 20;
    static constexpr int AmbienceTrigger = 21;
};

}  // namespace Vornhelm::Tarnwick
