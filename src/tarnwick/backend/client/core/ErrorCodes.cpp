#include "tarnwick/backend/client/core/ErrorCodes.h"

namespace Vornhelm::Brannic {

std::vector<RpcSupport::RpcExceptionFactory::Kind> BackendErrorKinds() {
#define ERROR_KIND(Code) RpcSupport::RpcExceptionFactory::Kind::Of<ErrorCode##Code##Exception>(),
    return {BACKEND_ERROR_CODES(ERROR_KIND)};
#undef ERROR_KIND
}

}  // namespace Vornhelm::Brannic
