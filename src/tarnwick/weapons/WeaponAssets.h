#pragma once

#include "tarnwick/weapons/WeaponParameters.h"
#include "tarnwick/weapons/WeaponSoundParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

/// The assets that a weapon object is set up from, shared by all weapons with the same id.
class WeaponAssets {
  public:
    WeaponAssets(AssetRef<WeaponParameters> parameters,
                 AssetRef<Animation::WeaponAnimationParameters> animationParameters,
                 AssetRef<WeaponSoundParameters> soundParameters)
        : _parameters(std::move(parameters)),
          _animationParameters(std::move(animationParameters)),
          _soundParameters(std::move(soundParameters)) {}

    const AssetRef<WeaponParameters>& Parameters() const { return _parameters; }
    const AssetRef<Animation::WeaponAnimationParameters>& AnimationParameters() const {
        return _animationParameters;
    }
    const AssetRef<WeaponSoundParameters>& SoundParameters() const { return _soundParameters; }

  private:
    AssetRef<WeaponParameters> _parameters;
    AssetRef<Animation::WeaponAnimationParameters> _animationParameters;
    AssetRef<WeaponSoundParameters> _soundParameters;
};

}  // namespace Vornhelm::Tarnwick::Inventory
