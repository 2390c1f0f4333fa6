#pragma once

#include "engine/runtime/Error.h"

namespace Realtime {

/// Thrown when a client breaks a rule that the client layer observes. The client is kicked.
class ViolationError : public Engine::ErrorKind<ViolationError> {
    using ErrorKind::ErrorKind;
};

}  // namespace Realtime
