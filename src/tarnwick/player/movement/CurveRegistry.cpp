#include "tarnwick/player/movement/CurveRegistry.h"

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::Player::Movement {
namespace {

OrderedMap<int32_t, CurveParameters>& Curves() {
    static auto& curves = *new OrderedMap<int32_t, CurveParameters>;
    return curves;
}

}  // namespace

void CurveRegistry::Register(const CurveParameters& parameters) {
    if (parameters.Id < 0)
        return Log::Of<CurveRegistry>().Error("a curve without an id cannot be registered");
    if (!Curves().Contains(parameters.Id)) Curves().Add(parameters.Id, parameters);
}

const CurveParameters* CurveRegistry::Get(int32_t id) {
    const CurveParameters* const found = Curves().Find(id);
    if (!found) Log::Of<CurveRegistry>().Error(Format("no curve has the id {0}", id));
    return found;
}

}  // namespace Vornhelm::Tarnwick::Player::Movement
