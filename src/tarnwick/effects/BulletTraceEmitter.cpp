#include "tarnwick/effects/BulletTraceEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(BulletTraceEmitter)

void BulletTraceEmitter::Setup(const Ref<Camera>&) {}
void BulletTraceEmitter::Emit(const Vector3&, const Vector3&, BulletTraceType, bool, bool) {}

}  // namespace Vornhelm::Tarnwick::Effects
