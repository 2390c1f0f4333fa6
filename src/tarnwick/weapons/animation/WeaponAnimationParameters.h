#pragma once

#include "engine/animation/AnimatorController.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Messages.h"
#include "tarnwick/weapons/model/WeaponPart.h"

namespace Vornhelm::Tarnwick::Inventory::Animation {

/// What happens to a weapon during a clip and can be heard. The numbers stand in assets.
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
    float time = 0;  // in parts of the clip: 0 to 1
    WeaponEventType type{};
};

enum class PartToggleAction { Enable = 0, Disable = 1 };
ENUM_NAMES(PartToggleAction, Enable, Disable)

/// Shows or hides a part of the weapon during a part of the clip, both ends included.
struct WeaponPartToggle {
    RECORD(WeaponPartToggle)
    float start = 0, end = 0;  // in parts of the clip: 0 to 1
    WeaponPart part{};
    PartToggleAction action{};
};

/// What a weapon does while the character that holds it is in a state.
struct WeaponAnimationClip {
    RECORD(WeaponAnimationClip)
    std::vector<std::string> sourceStateNames;  // of the character; the first one counts
    std::string stateName;                      // of the weapon's own animator
    float length = 0;                           // seconds
    float speed = 1;
    std::vector<WeaponAnimationEvent> soundEvents;
    std::vector<WeaponPartToggle> partToggles;

    /// The animators' hashes of these states' names; known once the asset is loaded.
    int32_t SourceHash() const { return _sourceHash; }
    int32_t StateHash() const { return _stateHash; }

  private:
    friend class WeaponAnimationParameters;
    int32_t _sourceHash = 0, _stateHash = 0;
};

/// How a shot moves the arms: the seconds since the shot, divided by the length, give a place on the curve.
struct RecoilAnimationSettings {
    RECORD(RecoilAnimationSettings)
    Curve curve;
    float length = 0;     // seconds; 0 switches it off
    float offset = 0;     // seconds that are added to the time since the shot
    float blendTime = 0;  // seconds in which it goes over from the shot before
};

/// How a weapon moves, and how it lies in the hands: assets/Weapons/N/N_Animation.
class WeaponAnimationParameters : public Asset {
    REFLECTED(WeaponAnimationParameters, Asset)

  public:
    AssetRef<AnimatorController> animatorController;
    AssetRef<AnimatorController> lHandAnimatorController, rHandAnimatorController;
    std::vector<WeaponAnimationClip> animationClipList;
    /// One that is made while the game runs.
    void AddClip(WeaponAnimationClip clip);

    Vector3PairMessage fpsCamOffset;           // where the arms hang below the eye
    Vector3PairMessage weaponDirectorOnStand;  // where others see it held
    Vector3PairMessage weaponDirectorOnCrouch;
    float ArmsShakeMult = 0;  // 0 keeps the arms still, 1 is usual
    RecoilAnimationSettings RecoilAnimation;

    // --- What the clips call the parts; empty names are those of WeaponPart ---

    std::string magazine1AnimationName, magazine2AnimationName, magazine3AnimationName;
    std::string gunlock1AnimationName, gunlock2AnimationName;
    std::string sightAnimationName, collimatorSightAnimationName, sightLenseAnimationName,
        sightReticleAnimationName;
    std::string cartridge1AnimationName, cartridge2AnimationName;

    /// States that came over the network are replayed only after the character's animator has shown them.
    bool ForceUpdate = false;
    bool ForceUpdateInTpsView = false;
    /// The weapon makes sounds.
    bool EventAudio = false;

  protected:
    /// A clip that names no states follows that of its own name: Reload follows Reload_M4.
    void WhenLoaded() override;

  private:
    void Complete(WeaponAnimationClip& clip) const;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
