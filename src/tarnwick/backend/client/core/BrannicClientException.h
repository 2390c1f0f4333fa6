#pragma once

#include "engine/runtime/Error.h"

namespace Vornhelm::Brannic {

/// Errors that the client itself finds, as opposed to error replies (RpcException) and broken connections.
class BrannicClientException : public Engine::ErrorKind<BrannicClientException> {
    using ErrorKind::ErrorKind;
};

}  // namespace Vornhelm::Brannic
