#pragma once

#include "engine/animation/AnimatorController.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"
#include "tarnwick/weapons/model/WeaponPart.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

/// Audible events during a weapon's clips.
enum class WeaponEventType {
    MagazineThrow = 30,
    MagazineAttachHand = 31,
    MagazineIn = 40,
    MagazineOut = 41,
    GunLock1 = 50,
    GunLock2 = 51,
    GunLock3 = 52,
    GunLock4 = 53
};
ENUM_NAMES(WeaponEventType, MagazineThrow, MagazineAttachHand, MagazineIn, MagazineOut, GunLock1, GunLock2,
           GunLock3, GunLock4)

struct WeaponAnimationEvent {
    RECORD(WeaponAnimationEvent)
    float time = 0;  // position in the clip, from 0 to 1
    WeaponEventType type{};
};

enum class PartToggleAction { Enable = 0, Disable = 1 };
ENUM_NAMES(PartToggleAction, Enable, Disable)

/// Shows or hides a part of the weapon during a section of the clip, including both ends.
struct WeaponPartToggle {
    RECORD(WeaponPartToggle)
    float start = 0, end = 0;  // positions in the clip, from 0 to 1
    WeaponPart part{};
    PartToggleAction action{};
};

/// What a weapon does while its holder's character is in a certain state.
struct WeaponAnimationClip {
    RECORD(WeaponAnimationClip)
    std::vector<std::string> sourceStateNames;  // of the character; only the first one is used
    std::string stateName;                      // of the weapon's own animator
    float length = 0;                           // seconds
    float speed = 1;
    std::vector<WeaponAnimationEvent> soundEvents;
    std::vector<WeaponPartToggle> partToggles;

    /// The hashes of these states' names, as used by the animators. Set when the clip is loaded or added.
    int32_t SourceHash() const { return _sourceHash; }
    int32_t StateHash() const { return _stateHash; }

  private:
    friend class WeaponAnimationParameters;
    int32_t _sourceHash = 0, _stateHash = 0;
};

/// How a shot moves the arms: the position on the curve is the time since the shot, divided by the length.
struct RecoilAnimationSettings {
    RECORD(RecoilAnimationSettings)
    Curve curve;
    float length = 0;     // seconds; 0 disables it
    float offset = 0;     // seconds added to the time since the shot
    float blendTime = 0;  // seconds to blend over from the previous shot
};

/// How a weapon moves and is held: an asset such as Weapons/M4/M4_Animation.
class WeaponAnimationParameters : public Asset {
    REFLECTED(WeaponAnimationParameters, Asset)

  public:
    AssetRef<AnimatorController> animatorController;
    AssetRef<AnimatorController> lHandAnimatorController, rHandAnimatorController;
    std::vector<WeaponAnimationClip> animationClipList;
    /// Adds a clip that is created at runtime.
    void AddClip(WeaponAnimationClip clip);

    Vector3PairMessage fpsCamOffset;           // of the first-person camera, relative to the bone Spine2
    Vector3PairMessage weaponDirectorOnStand;  // how others see it held
    Vector3PairMessage weaponDirectorOnCrouch;
    float ArmsShakeMult = 0;  // how much the arms bob while walking; 1 is normal
    RecoilAnimationSettings RecoilAnimation;

    // --- The parts' names in the clips; if empty, those of WeaponPart ---

    std::string magazine1AnimationName, magazine2AnimationName, magazine3AnimationName;
    std::string gunlock1AnimationName, gunlock2AnimationName;
    std::string sightAnimationName, collimatorSightAnimationName, sightLenseAnimationName,
        sightReticleAnimationName;
    std::string cartridge1AnimationName, cartridge2AnimationName;

    /// Whether another player's weapon follows the animation of their character on this client instead of the
    /// state from the network. ForceUpdate only applies in first person.
    bool ForceUpdate = false;
    bool ForceUpdateInTpsView = false;
    /// Whether the weapon's clips and shots make sounds.
    bool EventAudio = false;

  protected:
    /// A clip without source states follows the state with its own name and the weapon's: Reload follows
    /// Reload_M4.
    void WhenLoaded() override;

  private:
    void Complete(WeaponAnimationClip& clip) const;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
