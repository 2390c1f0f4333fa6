#include "tarnwick/backend/rpc/RpcException.h"

namespace Vornhelm::RpcSupport {

RpcException::RpcException(std::int32_t code, std::int64_t id)
    : ErrorKind("the backend refused the call with code " + std::to_string(code) + " (report " +
                std::to_string(id) + ")"),
      _code(code),
      _id(id) {}

RpcExceptionFactory::RpcExceptionFactory(const std::vector<Kind>& kinds) {
    Add(Kind::Of<ErrorCode400Exception>());
    Add(Kind::Of<ErrorCode401Exception>());
    Add(Kind::Of<ErrorCode404Exception>());
    Add(Kind::Of<ErrorCode500Exception>());
    for (const Kind& kind : kinds) Add(kind);
}

void RpcExceptionFactory::Add(const Kind& kind) {
    if (!_errorTypes.emplace(kind.code, kind).second) {
        throw Engine::DuplicateKeyError("two error classes for code " + std::to_string(kind.code));
    }
}

std::unique_ptr<RpcException> RpcExceptionFactory::Create(std::int64_t id, std::int32_t code) const {
    const auto kind = _errorTypes.find(code);
    if (kind == _errorTypes.end()) return std::make_unique<RpcException>(code, id);
    return kind->second.create(id);
}

}  // namespace Vornhelm::RpcSupport
