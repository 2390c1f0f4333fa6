#pragma once

// The part of Type.h that turns C++ types into descriptions. Include Type.h instead.

#include <array>
#include <limits>
#include <optional>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "engine/math/Vector4.h"
#include "engine/runtime/ForEach.h"

#define REFLECTED(SelfType, BaseType)                \
  public:                                            \
    using Self = SelfType;                           \
    using Super = BaseType;                          \
    static const ::Engine::Type& StaticType();       \
    const ::Engine::Type& GetType() const override { \
        return StaticType();                         \
    }                                                \
                                                     \
  private:                                           \
    template <class>                                 \
    friend class ::Engine::TypeBuilder;

#define RECORD(SelfType)   \
    using Self = SelfType; \
    static const ::Engine::Type& StaticType();

#define FIELDS(SelfType, ...)                                                                               \
    const ::Engine::Type& SelfType::StaticType(){REFLECTED_BODY(SelfType, __VA_ARGS__)} REFLECTED_REGISTER( \
        SelfType, __COUNTER__)

#define REFLECTED_TEMPLATE(SelfType, BaseType, ...)  \
  public:                                            \
    using Self = SelfType;                           \
    using Super = BaseType;                          \
    static const ::Engine::Type& StaticType() {      \
        REFLECTED_BODY(SelfType, __VA_ARGS__)        \
    }                                                \
    const ::Engine::Type& GetType() const override { \
        return StaticType();                         \
    }                                                \
                                                     \
  private:                                           \
    template <class>                                 \
    friend class ::Engine::TypeBuilder;

#define REFLECTED_COUNT(SelfType, field) +1
#define REFLECTED_BODY(SelfType, ...)                                                                   \
    static_assert(::Engine::AreAllFields<SelfType>(0 FOR_EACH(REFLECTED_COUNT, SelfType, __VA_ARGS__)), \
                  "FIELDS lacks a member");                                                             \
    _Pragma("clang diagnostic push")                                                                    \
        _Pragma("clang diagnostic ignored \"-Winvalid-offsetof\"") static const ::Engine::Type& type =  \
            ::Engine::TypeBuilder<SelfType>() FOR_EACH(REFLECTED_FIELD, SelfType, __VA_ARGS__).Build(); \
    _Pragma("clang diagnostic pop") return type;
#define REFLECTED_FIELD(SelfType, field) \
    .template Add<decltype(SelfType::field)>(#field, offsetof(SelfType, field))
#define REFLECTED_REGISTER(SelfType, number) REFLECTED_REGISTER2(SelfType, number)
#define REFLECTED_REGISTER2(SelfType, number) \
    [[maybe_unused]] static const ::Engine::Type& registered##number = SelfType::StaticType();

namespace Engine {

/// Converts to any member of an aggregate; only used to count them.
struct AnyMember {
    template <class T>
        requires(!std::is_same_v<T, std::in_place_t>)
    operator T() const {
        std::terminate();  // never called
    }
};

/// Counts the members of an aggregate by trying how many values it can be initialised with.
template <class T, class... Members>
consteval size_t CountMembers() {
    if constexpr (requires { T{Members{}..., AnyMember{}}; }) {
        return CountMembers<T, Members..., AnyMember>();
    } else {
        return sizeof...(Members);
    }
}

/// A record that does not list all of its members would silently lose values. Classes may leave some out.
template <class T>
consteval bool AreAllFields(size_t count) {
    if constexpr (std::is_aggregate_v<T>) {
        return CountMembers<T>() == count;
    } else {
        return true;
    }
}

template <class T>
class TypeBuilder {
  public:
    TypeBuilder() {
        _type._info = &typeid(T);
        _type._name = NameOf(typeid(T));
        _type._fullName = FullNameOf(typeid(T));
        if constexpr (std::is_base_of_v<Component, T>) {
            _type._kind = Type::Kind::Component;
            using Unchanged = void (Component::*)();
            _type._hooks = {.start = !std::is_same_v<decltype(&T::WhenStarted), Unchanged>,
                            .frame = !std::is_same_v<decltype(&T::EachFrame), Unchanged>,
                            .lateFrame = !std::is_same_v<decltype(&T::EachLateFrame), Unchanged>,
                            .physicsStep = !std::is_same_v<decltype(&T::EachPhysicsStep), Unchanged>};
            if constexpr (!std::is_abstract_v<T>) {
                _type._create = []() -> void* { return static_cast<Component*>(new T); };
            }
        } else if constexpr (std::is_base_of_v<Asset, T>) {
            _type._kind = Type::Kind::Asset;
            if constexpr (!std::is_abstract_v<T>) {
                _type._create = []() -> void* { return static_cast<Asset*>(new T); };
            }
        } else {
            _type._create = []() -> void* { return new T; };
        }
        if constexpr (requires { typename T::Super; }) {
            _type._base = &T::Super::StaticType();
            // Find the base's offset in this class; nothing is read at this address.
            T* const place = reinterpret_cast<T*>(0x10000);
            const size_t shift = reinterpret_cast<size_t>(static_cast<typename T::Super*>(place)) - 0x10000;
            for (Field field : _type._base->Fields()) {
                field.offset += shift;
                _type._fields.push_back(field);
            }
        }
    }

    template <class Value>
    TypeBuilder& Add(std::string_view name, size_t offset) {
        _type._fields.push_back({name, offset, &ValueTypeOf<Value>()});
        return *this;
    }

    const Type& Build() {
        auto* type = new Type(std::move(_type));  // types live as long as the process
        type->Register();
        return *type;
    }

  private:
    Type _type;
};

namespace Detail {

template <class T>
struct ListTraits : std::false_type {};
template <class T>
struct ListTraits<std::vector<T>> : std::true_type {
    using Element = T;
    static constexpr bool isFixed = false;
};
template <class T, size_t N>
struct ListTraits<std::array<T, N>> : std::true_type {
    using Element = T;
    static constexpr bool isFixed = true;
};

template <class T>
struct SharedTraits : std::false_type {};
template <class T>
struct SharedTraits<std::shared_ptr<T>> : std::true_type {
    using Target = T;
};

template <class T>
struct RefTraits : std::false_type {};
template <class T>
struct RefTraits<Ref<T>> : std::true_type {
    using Target = T;
};
template <class T>
struct AssetRefTraits : std::false_type {};
template <class T>
struct AssetRefTraits<AssetRef<T>> : std::true_type {
    using Target = T;
};

template <class T>
ValueType Describe() {
    using Kind = ValueType::Kind;
    ValueType type{.kind = Kind::Bool, .copy = [](void* to, const void* from) {
                       *static_cast<T*>(to) = *static_cast<const T*>(from);
                   }};
    if constexpr (std::is_same_v<T, bool>) {
        // as initialised above
    } else if constexpr (std::is_enum_v<T> || std::is_integral_v<T>) {
        static_assert(sizeof(T) <= 4, "stored integers have 8, 16 or 32 bits");
        type.kind = Kind::Integer;
        using Number = typename std::conditional_t<std::is_enum_v<T>, std::underlying_type<T>,
                                                   std::type_identity<T>>::type;
        static constexpr ValueType::Integer integer{
            .least = int64_t(std::numeric_limits<Number>::min()),
            .most = int64_t(std::numeric_limits<Number>::max()),
            .get = [](const void* at) { return int64_t(*static_cast<const T*>(at)); },
            .set = [](void* at, int64_t value) { *static_cast<T*>(at) = T(value); }};
        type.integer = &integer;
        if constexpr (std::is_enum_v<T>) {
            static_assert(NamedEnum<T>, "a stored enumeration needs ENUM_NAMES");
            type.kind = Kind::Enum;
            type.names = &EnumTableOf(T{});
        }
    } else if constexpr (std::is_same_v<T, float>) {
        type.kind = Kind::Float;
    } else if constexpr (std::is_same_v<T, std::string>) {
        type.kind = Kind::Text;
    } else if constexpr (std::is_same_v<T, std::optional<std::string>>) {
        type.kind = Kind::OptionalText;
    } else if constexpr (std::is_same_v<T, Vector2> || std::is_same_v<T, Vector3> ||
                         std::is_same_v<T, Vector4>) {
        type.kind = Kind::Vector;
        type.size = [](const void*) { return sizeof(T) / sizeof(float); };
    } else if constexpr (std::is_same_v<T, Quaternion>) {
        type.kind = Kind::Quaternion;
    } else if constexpr (std::is_same_v<T, Color>) {
        type.kind = Kind::Color;
    } else if constexpr (std::is_same_v<T, Curve>) {
        type.kind = Kind::Curve;
    } else if constexpr (ListTraits<T>::value) {
        using Element = typename ListTraits<T>::Element;
        static_assert(!std::is_same_v<T, std::vector<bool>>, "store bools as a std::vector<uint8_t>");
        type.kind = Kind::List;
        type.element = &ValueTypeOf<Element>();
        type.at = [](void* at, size_t i) -> void* { return &(*static_cast<T*>(at))[i]; };
        if constexpr (ListTraits<T>::isFixed) {
            type.size = [](const void*) { return std::tuple_size_v<T>; };
        } else {
            type.size = [](const void* at) { return static_cast<const T*>(at)->size(); };
            type.resize = [](void* at, size_t size) { static_cast<T*>(at)->resize(size); };
        }
    } else if constexpr (RefTraits<T>::value) {
        using Target = typename RefTraits<T>::Target;
        type.kind = Kind::Reference;
        static constexpr ValueType::Reference reference{
            .targetName = [] { return NameOf(typeid(Target)); },
            .get = [](const void* at) { return dynamic_cast<Object*>(static_cast<const T*>(at)->Get()); },
            .set =
                [](void* at, Object* object) {
                    Target* target = dynamic_cast<Target*>(object);
                    if (object && !target) return false;
                    *static_cast<T*>(at) = T(target);
                    return true;
                }};
        type.reference = &reference;
    } else if constexpr (AssetRefTraits<T>::value) {
        using Target = typename AssetRefTraits<T>::Target;
        type.kind = Kind::Asset;
        static constexpr ValueType::AssetReference asset{
            .targetName = [] { return NameOf(typeid(Target)); },
            .type = &Target::StaticType,
            .get = [](const void* at) -> std::shared_ptr<Asset> {
                return static_cast<const T*>(at)->Shared();
            },
            .set =
                [](void* at, const std::shared_ptr<Asset>& given) {
                    auto target = std::dynamic_pointer_cast<Target>(given);
                    if (given && !target) return false;
                    *static_cast<T*>(at) = T(std::move(target));
                    return true;
                }};
        type.asset = &asset;
    } else if constexpr (SharedTraits<T>::value) {
        using Target = typename SharedTraits<T>::Target;
        type.kind = Kind::SharedRecord;
        type.record = &Target::StaticType;
        type.copy = [](void* to, const void* from) {
            const T& source = *static_cast<const T*>(from);
            *static_cast<T*>(to) = source ? std::make_shared<Target>(*source) : nullptr;
        };
        static constexpr ValueType::Shared shared{
            .get = [](const void* at) -> void* { return static_cast<const T*>(at)->get(); },
            .make = [](void* at) -> void* {
                return (*static_cast<T*>(at) = std::make_shared<Target>()).get();
            },
            .clear = [](void* at) { static_cast<T*>(at)->reset(); }};
        type.shared = &shared;
    } else {
        static_assert(requires { T::StaticType(); }, "a stored record needs RECORD and FIELDS");
        type.kind = Kind::Record;
        type.record = &T::StaticType;
    }
    return type;
}

}  // namespace Detail

template <class T>
const ValueType& ValueTypeOf() {
    static const ValueType& type = *new ValueType(Detail::Describe<T>());
    return type;
}

}  // namespace Engine
