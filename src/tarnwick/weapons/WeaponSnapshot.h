#pragma once

#include <memory>

#include "engine/data/MessageRecord.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/weapons/WeaponState.h"

namespace Vornhelm::Tarnwick::Inventory {

class WeaponParameters;

/// What other clients need to know about the weapon in a player's hand, or about the defuse kit, as part of
/// the player's snapshot. Each kind of weapon defines its own type, and registers it in its own .cpp file.
struct WeaponSnapshot : Engine::MessageBase {
    /// On the owner's clock. When received, it is the time of the whole snapshot.
    float Time = 0;

    void Serialize(Engine::MessageWriter& writer) const override { writer.WriteFloat(Time); }
    void Deserialize(Engine::MessageReader& reader) override { Time = reader.ReadFloat(); }
};
using WeaponSnapshotRef = std::shared_ptr<WeaponSnapshot>;

/// Blends two snapshots of one kind of weapon.
class WeaponInterpolator {
  public:
    virtual ~WeaponInterpolator() = default;
    /// `progress` runs from 0 to 1. The result may be one of the arguments, or be overwritten by the next
    /// call.
    virtual WeaponSnapshotRef Interpolate(const WeaponSnapshotRef& from, const WeaponSnapshotRef& to,
                                          float progress) = 0;
};

/// For weapons whose snapshots are shown as received.
class LatestSnapshotInterpolator : public WeaponInterpolator {
  public:
    WeaponSnapshotRef Interpolate(const WeaponSnapshotRef&, const WeaponSnapshotRef& to, float) override {
        return to;
    }
};

/// Maps each kind of weapon to its snapshot, interpolator and controller.
class WeaponSnapshotRegistry {
  public:
    using InterpolatorRef = std::shared_ptr<WeaponInterpolator>;

    /// Returns a new, empty snapshot. The type comes from another player: if it is invalid, throws an
    /// ArgumentError that names it.
    static WeaponSnapshotRef CreateWeaponSnapshot(WeaponType type);
    /// Returns `held` if it fits, otherwise a new one; null if the type has none.
    static InterpolatorRef GetWeaponInterpolator(WeaponType type, const InterpolatorRef& held);
    /// Returns the type of the component that controls weapons with these parameters. Throws KeyNotFoundError
    /// if there is none.
    static const Type& GetControllerType(const WeaponParameters& parameters);

    /// Registers a kind of weapon before main starts:
    ///
    ///     const WeaponSnapshotRegistry::Kind gun = WeaponSnapshotRegistry::Kind::Of<
    ///         GunSnapshot, GunSnapshotInterpolator, GunParameters, GunController>(WeaponType::Gun);
    struct Kind {
        WeaponType type{};
        WeaponSnapshotRef (*createSnapshot)() = nullptr;
        InterpolatorRef (*createInterpolator)() = nullptr;  // null: never in hand
        bool (*isInterpolator)(const WeaponInterpolator&) = nullptr;
        const Type& (*parameters)() = nullptr;
        const Type& (*controller)() = nullptr;

        /// Interpolator is void for weapons that are never in hand.
        template <class Snapshot, class Interpolator, class Parameters, class Controller>
        static Kind Of(WeaponType weaponType) {
            Kind kind;
            kind.type = weaponType;
            kind.createSnapshot = []() -> WeaponSnapshotRef { return std::make_shared<Snapshot>(); };
            if constexpr (!std::is_void_v<Interpolator>) {
                kind.createInterpolator = []() -> InterpolatorRef {
                    return std::make_shared<Interpolator>();
                };
                kind.isInterpolator = [](const WeaponInterpolator& held) {
                    return dynamic_cast<const Interpolator*>(&held) != nullptr;
                };
            }
            kind.parameters = &Parameters::StaticType;
            kind.controller = &Controller::StaticType;
            Add(kind);
            return kind;
        }
    };

  private:
    static std::vector<Kind>& Kinds();
    static const Kind* Find(WeaponType type);
    static void Add(const Kind& kind) { Kinds().push_back(kind); }
};

}  // namespace Vornhelm::Tarnwick::Inventory
