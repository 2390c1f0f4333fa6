#pragma once

#include <array>

#include "tarnwick/core/Engine.h"
#include "tarnwick/weapons/model/WeaponPart.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Finds the named parts of a weapon's model once. Parts that a model lacks are empty.
class WeaponMap : public Component {
    REFLECTED(WeaponMap, Component)

  public:
    void Initialize();

    /// Empty also for MuzzlePoint, which is a place and no part that could be shown.
    Ref<SceneObject> GetPart(WeaponPart part) const;
    Ref<SceneObject> MuzzlePoint() const { return At(WeaponPart::MuzzlePoint); }

    /// Of the part objects themselves, not of what hangs below them.
    void SetLayer(int layer);

  private:
    static constexpr int PartCount = int(WeaponPart::Cartridge2);
    const Ref<SceneObject>& At(WeaponPart part) const { return _parts[size_t(part) - 1]; }

    std::array<Ref<SceneObject>, PartCount> _parts;
};

}  // namespace Vornhelm::Tarnwick::Inventory
