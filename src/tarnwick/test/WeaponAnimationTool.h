#pragma once

#include "tarnwick/weapons/animation/WeaponAnimationController.h"
#include "tarnwick/weapons/animation/WeaponAnimationParameters.h"

namespace Vornhelm::Tarnwick::Player {
class PlayerController;
}

namespace Vornhelm::Tarnwick::Inventory::Animation {

/// Shows a weapon and its holder at one moment of a clip, and edits the weapon's list of clips.
class WeaponAnimationTool : public Component {
    REFLECTED(WeaponAnimationTool, Component)

  public:
    /// Selects the weapon that the player has in hand.
    void Setup(const Ref<Player::PlayerController>& player);

    // --- Clips, by the name of the weapon's own state ---

    void AddClip(const WeaponAnimationClip& clip);
    /// Does nothing if there is no clip with that name.
    void RemoveClip(const std::string& name);
    void SelectClip(const std::string& name);

    /// From 0 to 1.
    void SetTime(float normalizedTime) { _normalizedTime = normalizedTime; }
    /// Shows the selected clip at that time. Does nothing if none is selected.
    void Play();

  private:
    const WeaponAnimationClip* FindSelected() const;

    AssetRef<WeaponAnimationParameters> _parameters;
    Ref<Animator> _characterAnimator;
    Ref<WeaponAnimationController> _animationController;
    std::string _selected;
    float _normalizedTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Animation
