#pragma once

#include "engine/runtime/Error.h"

namespace Realtime {

/// Thrown when a client breaks a rule of the room service. The client is kicked.
class ViolationError : public Engine::ErrorKind<ViolationError> {
    using ErrorKind::ErrorKind;
};

}  // namespace Realtime
