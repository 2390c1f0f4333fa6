#include "tarnwick/effects/BulletTraceEffectParams.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(TracerParams, type, scaleXYMultiplier, scaleZMultiplier, speedMultiplier, offsetMultiplier)
FIELDS(TraceSoundParameters, _triggerRadius, _triggerHeight, _eventInstanceCount, _soundEvent)
FIELDS(TraceView, ScaleXY, ScaleZ, Speed, Offset, TracingScaleXY, TracingScaleZ)
FIELDS(BulletTraceEffectParams, _prefab, _effectDetails, _tracerParamsList, _soundParameters, Fps, Tps,
       collimatorXYMult, collimatorZMult, collimatorSpeedMult)

const TracerParams& BulletTraceEffectParams::FindTracerParams(BulletTraceType type) const {
    for (const TracerParams& tracer : _tracerParamsList) {
        if (tracer.type == type) return tracer;
    }
    throw InvalidOperationError(Path() + " has no entry for " + EnumName(type));
}

}  // namespace Vornhelm::Tarnwick::Effects
