#pragma once

#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <utility>

#include "protocol/backend/RpcCodecFactory.h"

namespace Servers {

/// Thrown to refuse a remote call with an error code.
class RefusedCall : public Engine::ErrorKind<RefusedCall> {
  public:
    explicit RefusedCall(int code, std::string reason = {}) : ErrorKind(std::move(reason)), _code(code) {}
    int Code() const { return _code; }

  private:
    int _code;
};

/// The remote methods that an object answers. Each name has an operation, whose parameters and result
/// determine how the values are encoded.
template <class Owner>
class MethodTable {
  public:
    using RpcRequest = Vornhelm::RpcSupport::Protobuf::RpcRequest;
    using RpcValue = Vornhelm::RpcSupport::Protobuf::RpcValue;

    template <class Result, class... Parameters>
    void Add(const std::string& service, const std::string& method,
             Result (Owner::*operation)(Parameters...)) {
        _methods[{service, method}] = [operation](Owner& owner, const RpcRequest& request) {
            auto arguments = Decode<Parameters...>(request, std::index_sequence_for<Parameters...>());
            const auto call = [&](auto&... values) { return (owner.*operation)(std::move(values)...); };
            if constexpr (std::is_void_v<Result>) {
                std::apply(call, arguments);
                return RpcValue();
            } else {
                return Vornhelm::RpcSupport::ParameterEncoder<Result>::Encode(std::apply(call, arguments));
            }
        };
    }

    /// No method needs longer lists.
    static constexpr int LongestList = 100;

    /// Refuses unknown methods with 404, and wrong arguments or overlong lists with 400.
    RpcValue Call(Owner& owner, const RpcRequest& request) const {
        const auto method = _methods.find({request.service(), request.method()});
        if (method == _methods.end()) throw RefusedCall(404);
        return method->second(owner, request);
    }

  private:
    template <class... Parameters, size_t... I>
    static std::tuple<std::remove_cvref_t<Parameters>...> Decode(const RpcRequest& request,
                                                                 std::index_sequence<I...>) {
        if (request.arguments_size() != sizeof...(Parameters))
            throw RefusedCall(400, "wrong number of arguments");
        try {
            return {DecodeOne<std::remove_cvref_t<Parameters>>(request.arguments(int(I)))...};
        } catch (const Engine::Error& error) {
            throw RefusedCall(400, error.Message());
        }
    }
    template <class T>
    static T DecodeOne(const RpcValue& argument) {
        if (argument.elements_size() > LongestList) throw Engine::ArgumentError("a list is too long");
        T value = Vornhelm::RpcSupport::ResultDecoder<T>::Decode(argument);
        if constexpr (requires { value.emplace_back(); } && !std::is_same_v<T, Engine::Bytes>) {
            if (value.size() > LongestList) throw Engine::ArgumentError("a list is too long");
        }
        return value;
    }

    std::map<std::pair<std::string, std::string>, std::function<RpcValue(Owner&, const RpcRequest&)>>
        _methods;
};

}  // namespace Servers
