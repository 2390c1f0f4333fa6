#pragma once

#include <vector>

#include "tarnwick/backend/rpc/RpcException.h"

namespace Vornhelm::Brannic {

/// Every code with which the backend may refuse a call, apart from the four general ones in RpcException.h.
#define BACKEND_ERROR_CODES(X)                                                                              \
    X(1001)                                                                                                 \
    X(2000)                                                                                                 \
    X(2001) X(2002) X(2003) X(2101) X(2102) X(2103) X(2104) X(2105) X(2201) X(2202) X(2203) X(2204) X(2205) \
        X(2211) X(3101) X(3102) X(3201) X(3202) X(3301) X(3302) X(3303) X(3304) X(3401) X(3402) X(3403)     \
            X(3404) X(3405) X(4001) X(4002) X(5001) X(5002) X(5003) X(5004) X(5005) X(5006) X(5007) X(5008) \
                X(5009) X(6001) X(6007) X(7001) X(8001) X(8002) X(8003) X(8004) X(9998) X(9999)

/// A class for each of them, such as ErrorCode2201Exception, to catch one failure by its type.
#define DECLARE_ERROR_CODE(Code)                                                                        \
    class ErrorCode##Code##Exception : public RpcSupport::ErrorCode<ErrorCode##Code##Exception, Code> { \
        using ErrorCode::ErrorCode;                                                                     \
    };
BACKEND_ERROR_CODES(DECLARE_ERROR_CODE)
#undef DECLARE_ERROR_CODE

/// All of them, for the connection.
std::vector<RpcSupport::RpcExceptionFactory::Kind> BackendErrorKinds();

}  // namespace Vornhelm::Brannic
