#pragma once

#include "protocol/backend/RpcCodecFactory.h"
#include "tarnwick/backend/rpc/RpcServiceProxy.h"

/// For the .cpp files of the service proxies.

namespace Vornhelm::RpcSupport {

template <class Result, class... Arguments>
Result RpcServiceProxy::Invoke(const char* method, const CancellationToken& token,
                               const Arguments&... arguments) const {
    constexpr bool hasResult = !std::is_void_v<Result>;
    const Protobuf::RpcValue result =
        InvokeRemote(method, token, {ParameterEncoder<Arguments>::Encode(arguments)...}, hasResult);
    if constexpr (hasResult) return ResultDecoder<Result>::Decode(result);
}

}  // namespace Vornhelm::RpcSupport
