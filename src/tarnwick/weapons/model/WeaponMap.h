#pragma once

#include <array>

#include "tarnwick/core/Engine.h"
#include "tarnwick/weapons/model/WeaponPart.h"

namespace Vornhelm::Tarnwick::Inventory {

/// Finds the named parts of a weapon's model once. Parts that a model lacks are null.
class WeaponMap : public Component {
    REFLECTED(WeaponMap, Component)

  public:
    void Initialize();

    /// Returns null for MuzzlePoint, because it is a point, not a part that can be shown.
    Ref<SceneObject> GetPart(WeaponPart part) const;
    Ref<SceneObject> MuzzlePoint() const { return At(WeaponPart::MuzzlePoint); }

    /// Applies to the parts themselves, not to their children.
    void SetLayer(int layer);

  private:
    static constexpr int PartCount = int(WeaponPart::Cartridge2);
    const Ref<SceneObject>& At(WeaponPart part) const { return _parts[size_t(part) - 1]; }

    std::array<Ref<SceneObject>, PartCount> _parts;
};

}  // namespace Vornhelm::Tarnwick::Inventory
