#pragma once

#include "engine/runtime/Error.h"

namespace Vornhelm::Brannic {

/// What the client itself finds wrong, as opposed to error replies (RpcException) and broken connections.
class BrannicClientException : public Engine::ErrorKind<BrannicClientException> {
    using ErrorKind::ErrorKind;
};

}  // namespace Vornhelm::Brannic
