#pragma once

#include "tarnwick/effects/AbstractEffectsEmitter.h"
#include "tarnwick/effects/BulletTracer.h"

namespace Vornhelm::Tarnwick::Effects {

/// What is different about the bullets of one kind of gun.
struct TracerParams {
    RECORD(TracerParams)
    BulletTraceType type{};
    float scaleXYMultiplier = 1, scaleZMultiplier = 1, speedMultiplier = 1, offsetMultiplier = 1;
};

/// The sound of bullets that pass close to the camera.
struct TraceSoundParameters {
    RECORD(TraceSoundParameters)
    float _triggerRadius = 1.25f, _triggerHeight = 1;
    int _eventInstanceCount = 5;
    std::string _soundEvent;
};

/// The look of a bullet's streak of light, either in first person or seen from outside.
struct TraceView {
    RECORD(TraceView)
    float ScaleXY = 1, ScaleZ = 1;
    float Speed = 0;   // twice the actual speed, in metres per second
    float Offset = 0;  // initial distance from the muzzle to the streak's centre, in metres
    Curve TracingScaleXY = Curve::Constant(1), TracingScaleZ = Curve::Constant(1);  // by distance; 1 is 100 m
};

/// assets/Settings/BulletTraceEffectParams.yaml
class BulletTraceEffectParams : public Asset {
    REFLECTED(BulletTraceEffectParams, Asset)

  public:
    /// Throws InvalidOperationError if there is none.
    const TracerParams& FindTracerParams(BulletTraceType type) const;

    Ref<BulletTracer> _prefab;
    EffectDetails _effectDetails;
    std::vector<TracerParams> _tracerParamsList;
    TraceSoundParameters _soundParameters;
    TraceView Fps, Tps;
    float collimatorXYMult = 1, collimatorZMult = 1, collimatorSpeedMult = 1;
};

}  // namespace Vornhelm::Tarnwick::Effects
