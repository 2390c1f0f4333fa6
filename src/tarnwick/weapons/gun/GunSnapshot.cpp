#include "tarnwick/weapons/gun/GunSnapshot.h"

#include "engine/math/Numbers.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {
namespace {

const auto kind =
    WeaponSnapshotRegistry::Kind::Of<GunSnapshot, GunSnapshotInterpolator, GunParameters, GunController>(
        WeaponType::Gun);

template <class State>
void CheckState(State state) {
    if (int(state) > 4) throw ArgumentError(Format("a gun is in the unknown state {0}", int(state)));
}

}  // namespace

void GunSnapshot::Serialize(MessageWriter& writer) const {
    RecordWriter codec(writer);
    codec(*Shots, Magazine, Reserve, GunState, GunStateTime, GunAimState, GunAimStateTime);
}

void GunSnapshot::Deserialize(MessageReader& reader) {
    RecordReader codec(reader);
    std::vector<ShotBatch> shots;
    codec(shots, Magazine, Reserve, GunState, GunStateTime, GunAimState, GunAimStateTime);
    CheckState(GunState);
    CheckState(GunAimState);
    Shots = std::make_shared<std::vector<ShotBatch>>(std::move(shots));
}

WeaponSnapshotRef GunSnapshotInterpolator::Interpolate(const WeaponSnapshotRef& from,
                                                       const WeaponSnapshotRef& to, float progress) {
    const auto& a = dynamic_cast<const GunSnapshot&>(*from);
    const auto& b = dynamic_cast<const GunSnapshot&>(*to);
    _result->Time = Lerp(a.Time, b.Time, progress);
    _result->Shots = b.Shots;
    _result->Magazine = b.Magazine;
    _result->Reserve = b.Reserve;
    const GunSnapshot& gun = a.GunState == b.GunState || _result->Time > b.GunStateTime ? b : a;
    _result->GunState = gun.GunState;
    _result->GunStateTime = gun.GunStateTime;
    const GunSnapshot& aim = a.GunAimState == b.GunAimState || _result->Time > b.GunAimStateTime ? b : a;
    _result->GunAimState = aim.GunAimState;
    _result->GunAimStateTime = aim.GunAimStateTime;
    return _result;
}

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
