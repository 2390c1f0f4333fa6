#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector3.h"
#include "engine/runtime/Bytes.h"
#include "engine/runtime/Error.h"

namespace Realtime {

class Player;
class Table;
class Value;

using List = std::vector<Value>;
using Ints = std::vector<std::int32_t>;
using Texts = std::vector<std::string>;

/// Tables, lists and players are shared: everyone who holds one sees all changes to it.
using TableRef = std::shared_ptr<Table>;
using ListRef = std::shared_ptr<List>;

/// A player of the room, or null, for example if the sender of a call has left. Dereferencing null throws
/// NullReferenceError, which ends one call and not the game.
class PlayerRef : public std::shared_ptr<Player> {
  public:
    using shared_ptr::shared_ptr;
    PlayerRef(std::shared_ptr<Player> player) : shared_ptr(std::move(player)) {}

    Player* operator->() const { return get() ? get() : ThrowNoPlayer(); }
    Player& operator*() const { return *operator->(); }

  private:
    [[noreturn]] static Player* ThrowNoPlayer();
};

namespace Detail {
template <class T, class Variant>
constexpr bool isAlternative = false;
template <class T, class... Types>
constexpr bool isAlternative<T, std::variant<Types...>> = (std::same_as<T, Types> || ...);
}  // namespace Detail

/// A value that can be sent between players: in a property, as an argument of a call, in a stream.
///
/// The exact type is preserved. A byte is not an int: reading a value as a different type from the one it was
/// created with is an error, even if it would fit. An enumeration counts as its underlying type.
class Value {
  public:
    /// The order defines the type marks in messages.
    using Storage = std::variant<std::monostate, bool, std::uint8_t, std::int16_t, std::int32_t, std::int64_t,
                                 float, double, std::string, std::shared_ptr<const Engine::Bytes>,
                                 std::shared_ptr<const Ints>, std::shared_ptr<const Texts>, ListRef, TableRef,
                                 Engine::Vector3, Engine::Quaternion, PlayerRef>;

    Value() = default;
    Value(std::nullptr_t) {}
    template <class T>
    requires Detail::isAlternative<T, Storage> Value(T value) : _storage(std::move(value)) { ClearEmpty(); }
    template <class E>
    requires std::is_enum_v<E> Value(E value) : Value(static_cast<std::underlying_type_t<E>>(value)) {}
    Value(const char* text) : _storage(std::string(text)) {}
    Value(Engine::Bytes bytes) : _storage(std::make_shared<const Engine::Bytes>(std::move(bytes))) {}
    Value(Ints numbers) : _storage(std::make_shared<const Ints>(std::move(numbers))) {}
    Value(Texts texts) : _storage(std::make_shared<const Texts>(std::move(texts))) {}
    Value(List values) : _storage(std::make_shared<List>(std::move(values))) {}

    bool IsNull() const { return _storage.index() == 0; }

    /// Whether the value has this type.
    template <class T>
    bool Is() const {
        return std::holds_alternative<Stored<T>>(_storage);
    }

    /// Returns the value as its own type. Throws InvalidCastError for a different type and NullReferenceError
    /// for null, except that null can be read as a null table, list or player.
    template <class T>
    T As() const {
        if (const auto* stored = std::get_if<Stored<T>>(&_storage)) {
            if constexpr (std::same_as<T, Stored<T>>) {
                return *stored;
            } else if constexpr (std::is_enum_v<T>) {
                return static_cast<T>(*stored);
            } else {
                return **stored;
            }
        }
        if constexpr (std::same_as<T, TableRef> || std::same_as<T, ListRef> || std::same_as<T, PlayerRef>) {
            if (IsNull()) return nullptr;
        }
        ThrowMismatch(typeid(T));
    }

    /// Returns "int32", "text", "null" and so on, for error messages.
    const char* TypeName() const;

    const Storage& Get() const { return _storage; }

  private:
    template <class T>
    struct StorageOf {
        using Type = T;
    };
    template <class T>
    requires std::is_enum_v<T>
    struct StorageOf<T> {
        using Type = std::underlying_type_t<T>;
    };
    template <class T>
    requires std::same_as<T, Engine::Bytes> || std::same_as<T, Ints> || std::same_as<T, Texts>
    struct StorageOf<T> {
        using Type = std::shared_ptr<const T>;
    };
    template <class T>
    using Stored = typename StorageOf<T>::Type;

    /// Turns a null reference of any type into null.
    void ClearEmpty();
    [[noreturn]] void ThrowMismatch(const std::type_info& wanted) const;

    Storage _storage;
};

/// For logs and comparisons in tests: {kills: 3, 255: "Ann"}.
std::string ToText(const Value& value);

}  // namespace Realtime

template <>
struct std::hash<Realtime::PlayerRef> {
    size_t operator()(const Realtime::PlayerRef& player) const {
        return std::hash<Realtime::Player*>()(player.get());
    }
};
