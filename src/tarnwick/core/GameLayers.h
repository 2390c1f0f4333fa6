#pragma once

namespace Vornhelm::Tarnwick {

/// What lies on which layer of scene objects. GameLayers.cpp says which of them touch each other, and which a
/// cast without a mask looks at; both hold from the start of the program on. Assets name layers as they are
/// called here.
struct GameLayers {
    /// Ground and walls, for walking, spawning, planting and everything that falls.
    static constexpr int Level = 0;
    /// Arms and weapon in front of the player's own eyes.
    static constexpr int FirstPerson = 8;
    /// Feels the ground below the local player.
    static constexpr int ContactSensor = 9;
    static constexpr int DroppedWeapon = 10;
    /// The capsules in which players move. Bullets do not look for them, nor does a planted bomb lie on them.
    static constexpr int Player = 11;
    /// Invisible walls around a level. They stop who walks and what falls, but no shot and no look.
    static constexpr int Barrier = 12;
    /// The level once more, with a tag for each surface: for bullets, footsteps and the sounds of falling
    /// things.
    static constexpr int ShotSurface = 14;
    /// The shapes by which players are hit.
    static constexpr int Hitbox = 15;
    /// Boxes in walls that hide what is behind them.
    static constexpr int Occluder = 16;
    static constexpr int Ragdoll = 17;
    /// Around the camera: bullets that cross it are heard.
    static constexpr int NearMiss = 19;
    static constexpr int AmbienceZone = 20;
    static constexpr int AmbienceTrigger = 21;
};

}  // namespace Vornhelm::Tarnwick
