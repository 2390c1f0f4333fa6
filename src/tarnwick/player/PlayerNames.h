#pragma once

/// Names that player code and assets share. Layers are in GameLayers.h, the tags of surfaces in
/// SurfaceType.h.
namespace Vornhelm::Tarnwick::Player {

/// Paths of assets. {0} and {1} are placeholders.
struct PlayerPaths {
    static constexpr const char* Prototype = "Player/Player";
    static constexpr const char* Arms =
        "Player/Arms/{0}/{0}";                        // the arms' name; their materials add a suffix
    static constexpr const char* ArmsHigh = "_High";  // for High and above
    static constexpr const char* ArmsMedium = "_Medium";
    static constexpr const char* ArmsLow = "_Low";
    static constexpr const char* ArmsVeryLow = "_VeryLow";                 // for everything below Low
    static constexpr const char* Character = "Player/Characters/{0}/{1}";  // character and skin
    static constexpr const char* Ragdoll = "Player/Ragdoll";
    static constexpr const char* RagdollParameters = "Player/RagdollParameters";

    static constexpr const char* MainCamera = "Cameras/Main";
    static constexpr const char* FirstPersonCamera = "Cameras/FirstPerson";
};

/// Parameters of the characters' animator, assets/Player/Character.yaml.
struct AnimatorParameters {
    // --- Values: floats unless noted ---
    static constexpr const char* MoveX = "MoveX";  // 1 is full speed
    static constexpr const char* MoveY = "MoveY";
    static constexpr const char* MoveSpeed = "MoveSpeed";
    static constexpr const char* Air = "Air";        // −1 with bent knees, 0 on the ground, 1 in the air
    static constexpr const char* Stance = "Stance";  // 0 crouched, 1 standing
    static constexpr const char* MoveExtra = "MoveExtra";
    static constexpr const char* CrouchWeight = "CrouchWeight";
    static constexpr const char* TurnAngle = "TurnAngle";  // degrees to the right
    static constexpr const char* View = "View";            // 0 first person, 1 third
    static constexpr const char* StepCycle = "StepCycle";  // written by the states: 0 to 1 over two steps
    static constexpr const char* Recoil = "Recoil";

    static constexpr const char* ActionIndex = "ActionIndex";  // int: the weapon's id
    static constexpr const char* HitVariant = "HitVariant";    // int: which of a knife's two strokes, 0 or 1
    static constexpr const char* CrouchIdle = "CrouchIdle";    // bool
    static constexpr const char* Aiming = "Aiming";            // bool

    // --- Triggers ---
    static constexpr const char* Turn = "Turn";
    static constexpr const char* Action = "Action";  // draws the weapon
    static constexpr const char* Shot = "Shot";      // fires, or strikes with the knife
    static constexpr const char* Reload = "Reload";
    static constexpr const char* InsertRound = "InsertRound";
    static constexpr const char* FinishReload = "FinishReload";
    static constexpr const char* KnifeAction = "KnifeAction";
    static constexpr const char* StartAiming = "StartAiming";
    static constexpr const char* CancelAiming = "CancelAiming";
    static constexpr const char* PlantBomb = "PlantBomb";
};

/// The animator's layers, and the prefixes of the second layer's states: each is followed by the name of the
/// weapon's parameters, as in "Take_M4". Not every weapon has all of them.
struct AnimatorStates {
    static constexpr int BodyLayer = 0;
    static constexpr int WeaponLayer = 1;

    static constexpr const char* Idle = "Idle_";
    static constexpr const char* Reload = "Reload_";
    static constexpr const char* Fire = "Fire_";
    static constexpr const char* Take = "Take_";
    static constexpr const char* AimIn = "AimIn_";
    static constexpr const char* Aim = "Aim_";  // for knives: inspect
    static constexpr const char* AimOut = "AimOut_";
    static constexpr const char* Alt = "Alt_";  // loads a round, strikes the other way, plants the bomb
};

/// Parameters of the main camera's animator.
struct CameraParameters {
    static constexpr const char* Explosion = "Explosion";  // a trigger, like the next three
    static constexpr const char* Death = "Death";
    static constexpr const char* Spawn = "Spawn";
    static constexpr const char* Hit = "Hit";
    static constexpr const char* HitVariant = "HitVariant";      // int, 0 to 2
    static constexpr const char* HitDirection = "HitDirection";  // int: 0 front, 2 back, 1 and 3 the sides
};

/// Parameters of the characters' sounds, assets/Sounds/Player.yaml. The one for hits on the head has the name
/// of the player's property, PlayerPropertyKeys::HelmetKey.
struct SoundParameters {
    static constexpr const char* Surface = "surface";   // see SurfaceSoundTable
    static constexpr const char* Enemy = "team_enemy";  // 0 for the local player's team, 1 for the other
};

}  // namespace Vornhelm::Tarnwick::Player
