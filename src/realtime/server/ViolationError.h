#pragma once

#include "engine/runtime/Error.h"

namespace Realtime {

/// A client broke a rule that the client layer keeps: it is thrown out.
class ViolationError : public Engine::ErrorKind<ViolationError> {
    using ErrorKind::ErrorKind;
};

}  // namespace Realtime
