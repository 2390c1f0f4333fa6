#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/Error.h"

namespace Vornhelm::RpcSupport {

/// The server's answer to a call that failed. The code says why. Each known code has a class of its own, so
/// that callers can catch one failure by its type.
class RpcException : public Engine::ErrorKind<RpcException> {
  public:
    /// `id` is the server's number for this error.
    explicit RpcException(std::int32_t code, std::int64_t id = 0);

    std::int32_t Code() const { return _code; }
    std::int64_t Id() const { return _id; }

  private:
    std::int32_t _code;
    std::int64_t _id;
};

/// The class of one code: `class ErrorCode404Exception : public ErrorCode<ErrorCode404Exception, 404>`.
template <class Self, std::int32_t FixedCode>
class ErrorCode : public Engine::ErrorKind<Self, RpcException> {
  public:
    static constexpr std::int32_t KindCode = FixedCode;
    explicit ErrorCode(std::int64_t id = 0) : Engine::ErrorKind<Self, RpcException>(FixedCode, id) {}
};

class ErrorCode400Exception : public ErrorCode<ErrorCode400Exception, 400> {
    using ErrorCode::ErrorCode;
};
class ErrorCode401Exception : public ErrorCode<ErrorCode401Exception, 401> {
    using ErrorCode::ErrorCode;
};
class ErrorCode404Exception : public ErrorCode<ErrorCode404Exception, 404> {
    using ErrorCode::ErrorCode;
};
class ErrorCode500Exception : public ErrorCode<ErrorCode500Exception, 500> {
    using ErrorCode::ErrorCode;
};

/// No connection: it could not be opened, is not open, or ended during a call.
class RpcConnectionException : public Engine::ErrorKind<RpcConnectionException> {
    using ErrorKind::ErrorKind;
};

/// The server did not answer a call in time.
class RpcTimeoutException : public Engine::ErrorKind<RpcTimeoutException> {
    using ErrorKind::ErrorKind;
};

/// Creates the error of the right class for a code, or a plain RpcException for a code without a class.
class RpcExceptionFactory {
  public:
    struct Kind {
        std::int32_t code;
        std::unique_ptr<RpcException> (*create)(std::int64_t id);

        template <class T>
        static Kind Of() {
            return {T::KindCode,
                    [](std::int64_t id) -> std::unique_ptr<RpcException> { return std::make_unique<T>(id); }};
        }
    };

    /// Knows the four codes of this file and the given ones. Throws if two kinds have the same code.
    explicit RpcExceptionFactory(const std::vector<Kind>& kinds);

    /// The caller throws it: `Create(id, code)->Throw()`.
    std::unique_ptr<RpcException> Create(std::int64_t id, std::int32_t code) const;

  private:
    void Add(const Kind& kind);

    std::map<std::int32_t, Kind> _errorTypes;
};

}  // namespace Vornhelm::RpcSupport
