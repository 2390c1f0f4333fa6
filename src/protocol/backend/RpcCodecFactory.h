#pragma once

#include <google/protobuf/generated_enum_util.h>
#include <google/protobuf/message_lite.h>

#include <cstdint>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "engine/runtime/Bytes.h"
#include "engine/runtime/Error.h"
#include "protocol/backend/Rpc.pb.h"

/// How the arguments, results and event parameters of remote calls are encoded. Keep this out of headers that
/// many files include, because protobuf's headers are heavy.
///
/// | type                                        | encoded as                                       |
/// |---------------------------------------------|--------------------------------------------------|
/// | string, int32, int64, float, double, bool,  | its wrapper message, in `Payload`                |
/// | vectors of these, byte (uint8) and bytes    |                                                  |
/// | a message of the backend                    | itself, in `Payload`                             |
/// | an enumeration of the backend               | `Enum` with its number, in `Payload`             |
/// | a vector of messages or enumerations        | one entry of `Elements` for each                 |
/// | std::optional of any of these               | the same, or `IsNull`                            |
///
/// Default values are omitted, except for a single byte. So 0, an empty text and an empty list are all
/// encoded as an empty value, which is not null.

namespace Vornhelm::RpcSupport {

/// Serialises single values: messages as they are, all others in a wrapper message.
class RpcCodecFactory {
  public:
    template <class T>
    struct WireTypeOf;

    template <class T>
    static constexpr bool IsMessage = std::is_base_of_v<google::protobuf::MessageLite, T>;
    template <class T>
    static constexpr bool IsEnum = google::protobuf::is_proto_enum<T>::value;
    template <class T>
    static constexpr bool IsPlain = requires {
        typename WireTypeOf<T>::Message;
    };
    template <class T>
    static constexpr bool IsSupportedType = IsMessage<T> || IsEnum<T> || IsPlain<T>;

    /// Serialises one value. A single byte is written even if it is 0.
    template <class T>
    static std::string Wrap(const T& value) {
        if constexpr (IsMessage<T>) {
            return value.SerializeAsString();
        } else if constexpr (IsEnum<T>) {
            Protobuf::Enum wire;
            wire.set_value(value);
            return wire.SerializeAsString();
        } else {
            typename WireTypeOf<T>::Message wire;
            if constexpr (std::is_same_v<T, std::uint8_t>) {
                wire.set_value(&value, 1);
            } else if constexpr (std::is_same_v<T, Engine::Bytes>) {
                wire.set_value(value.data(), value.size());
            } else if constexpr (requires { wire.mutable_value()->Reserve(0); }) {
                wire.mutable_value()->Reserve(int(value.size()));
                for (const auto& element : value) *wire.mutable_value()->Add() = element;
            } else {
                wire.set_value(value);
            }
            return wire.SerializeAsString();
        }
    }

    template <class T>
    static T Unwrap(const std::string& bytes) {
        if constexpr (IsMessage<T>) {
            return Parse<T>(bytes);
        } else if constexpr (IsEnum<T>) {
            return T(Parse<Protobuf::Enum>(bytes).value());
        } else {
            const auto wire = Parse<typename WireTypeOf<T>::Message>(bytes);
            if constexpr (std::is_same_v<T, std::uint8_t>) {
                if (wire.value().empty()) throw Engine::ArgumentError("a byte arrived without its value");
                return std::uint8_t(wire.value()[0]);
            } else if constexpr (requires { wire.value().begin(); }) {
                return T(wire.value().begin(), wire.value().end());
            } else {
                return wire.value();
            }
        }
    }

  private:
    template <class Message>
    static Message Parse(const std::string& bytes) {
        Message message;
        if (!message.ParseFromString(bytes)) {
            throw Engine::ArgumentError("the bytes are not a valid " + message.GetTypeName());
        }
        return message;
    }
};

#define RPC_WIRE_TYPE(Type, Wrapper)           \
    template <>                                \
    struct RpcCodecFactory::WireTypeOf<Type> { \
        using Message = Protobuf::Wrapper;     \
    };
RPC_WIRE_TYPE(std::string, String)
RPC_WIRE_TYPE(std::vector<std::string>, StringArray)
RPC_WIRE_TYPE(std::int32_t, Integer)
RPC_WIRE_TYPE(std::vector<std::int32_t>, IntegerArray)
RPC_WIRE_TYPE(std::int64_t, Long)
RPC_WIRE_TYPE(std::vector<std::int64_t>, LongArray)
RPC_WIRE_TYPE(double, Double)
RPC_WIRE_TYPE(std::vector<double>, DoubleArray)
RPC_WIRE_TYPE(float, Float)
RPC_WIRE_TYPE(std::vector<float>, FloatArray)
RPC_WIRE_TYPE(bool, Boolean)
RPC_WIRE_TYPE(std::vector<bool>, BooleanArray)
RPC_WIRE_TYPE(std::uint8_t, Byte)
RPC_WIRE_TYPE(Engine::Bytes, ByteArray)
#undef RPC_WIRE_TYPE

/// Converts an argument or a result to the value that is sent.
template <class T>
class ParameterEncoder {
    static_assert(RpcCodecFactory::IsSupportedType<T>, "this type cannot be encoded");

  public:
    static Protobuf::RpcValue Encode(const T& value) {
        Protobuf::RpcValue encoded;
        encoded.set_payload(RpcCodecFactory::Wrap(value));
        return encoded;
    }
};

/// Converts a received value to the declared type. Throws for null, unless the type is an optional.
template <class T>
class ResultDecoder {
    static_assert(RpcCodecFactory::IsSupportedType<T>, "this type cannot be decoded");

  public:
    static T Decode(const Protobuf::RpcValue& value) {
        if (value.isnull()) throw Engine::NullReferenceError("null arrived instead of a value");
        return RpcCodecFactory::Unwrap<T>(value.payload());
    }
};

template <class T>
requires(RpcCodecFactory::IsMessage<T> || RpcCodecFactory::IsEnum<T>) class ParameterEncoder<std::vector<T>> {
  public:
    static Protobuf::RpcValue Encode(const std::vector<T>& values) {
        Protobuf::RpcValue encoded;
        for (const T& value : values) encoded.add_elements(RpcCodecFactory::Wrap(value));
        return encoded;
    }
};

template <class T>
requires(RpcCodecFactory::IsMessage<T> || RpcCodecFactory::IsEnum<T>) class ResultDecoder<std::vector<T>> {
  public:
    static std::vector<T> Decode(const Protobuf::RpcValue& value) {
        if (value.isnull()) throw Engine::NullReferenceError("null arrived instead of a list");
        std::vector<T> values;
        values.reserve(size_t(value.elements_size()));
        for (const std::string& element : value.elements()) {
            values.push_back(RpcCodecFactory::Unwrap<T>(element));
        }
        return values;
    }
};

template <class T>
class ParameterEncoder<std::optional<T>> {
  public:
    static Protobuf::RpcValue Encode(const std::optional<T>& value) {
        if (value) return ParameterEncoder<T>::Encode(*value);
        Protobuf::RpcValue null;
        null.set_isnull(true);
        return null;
    }
};

template <class T>
class ResultDecoder<std::optional<T>> {
  public:
    static std::optional<T> Decode(const Protobuf::RpcValue& value) {
        if (value.isnull()) return std::nullopt;
        return ResultDecoder<T>::Decode(value);
    }
};

}  // namespace Vornhelm::RpcSupport
