#include "tarnwick/weapons/model/WeaponMap.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(WeaponMap)

void WeaponMap::Initialize() {
    for (int i = 0; i < PartCount; i++) {
        const auto part = WeaponPart(i + 1);
        const Ref<Transform> child = GetTransform()->FindChild(Format("{0}", part));
        _parts[i] = part == WeaponPart::Weapon ? GetObject()
                    : child                    ? child->GetObject()
                                               : Ref<SceneObject>();
    }
}

Ref<SceneObject> WeaponMap::GetPart(WeaponPart part) const {
    const bool isPart = int(part) >= 1 && int(part) <= PartCount && part != WeaponPart::MuzzlePoint;
    return isPart ? At(part) : Ref<SceneObject>();
}

void WeaponMap::SetLayer(int layer) {
    for (int i = 1; i <= PartCount; i++) {
        if (const Ref<SceneObject> part = GetPart(WeaponPart(i))) part->SetLayer(layer);
    }
}

}  // namespace Vornhelm::Tarnwick::Inventory
