#include "tarnwick/weapons/WeaponSnapshot.h"

#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Inventory {

std::vector<WeaponSnapshotRegistry::Kind>& WeaponSnapshotRegistry::Kinds() {
    static auto& kinds = *new std::vector<Kind>;
    return kinds;
}

const WeaponSnapshotRegistry::Kind* WeaponSnapshotRegistry::Find(WeaponType type) {
    for (const Kind& kind : Kinds()) {
        if (kind.type == type) return &kind;
    }
    return nullptr;
}

WeaponSnapshotRef WeaponSnapshotRegistry::CreateWeaponSnapshot(WeaponType type) {
    const Kind* const kind = Find(type);
    if (!kind) throw ArgumentError(Format("there is no snapshot for weapons of type {0}", type));
    return kind->createSnapshot();
}

WeaponSnapshotRegistry::InterpolatorRef WeaponSnapshotRegistry::GetWeaponInterpolator(
    WeaponType type, const InterpolatorRef& held) {
    const Kind* const kind = Find(type);
    if (!kind || !kind->createInterpolator) return nullptr;
    return held && kind->isInterpolator(*held) ? held : kind->createInterpolator();
}

const Type& WeaponSnapshotRegistry::GetControllerType(const WeaponParameters& parameters) {
    for (const Kind& kind : Kinds()) {
        if (&kind.parameters() == &parameters.GetType()) return kind.controller();
    }
    throw KeyNotFoundError("there is no controller for " + parameters.GetType().Name());
}

}  // namespace Vornhelm::Tarnwick::Inventory
