#pragma once

#include <cmath>
#include <functional>

#include "realtime/View.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// The methods of a component that other players may call, by name. Arguments must have the exact types and
/// number, and numbers must be finite; the last parameter may be the call's information.
///
///     const RemoteCalls& Door::GetRemoteCalls() const {
///         static const RemoteCalls& calls = *new RemoteCalls{{"Open", &Door::Open}, {"Lock", &Door::Lock}};
///         return calls;
///     }
class RemoteCalls {
  public:
    struct Method {
        /// void (Class::*)(arguments...) or void (Class::*)(arguments..., const MessageInfo&)
        template <class Class, class... Parameters>
        Method(std::string methodName, void (Class::*operation)(Parameters...))
            : name(std::move(methodName)),
              call([operation](Component& target, const Realtime::List& arguments,
                               const Realtime::MessageInfo& info) {
                  Invoke(dynamic_cast<Class&>(target), operation, arguments, info,
                         std::index_sequence_for<Parameters...>());
              }) {}

        std::string name;
        std::function<void(Component&, const Realtime::List&, const Realtime::MessageInfo&)> call;
    };

    RemoteCalls() = default;
    RemoteCalls(std::initializer_list<Method> methods) {
        for (const Method& method : methods) _methods.Add(method.name, method);
    }
    /// Those of a base class and further ones.
    RemoteCalls(const RemoteCalls& base, std::initializer_list<Method> methods) : RemoteCalls(base) {
        for (const Method& method : methods) _methods.Set(method.name, method);
    }

    const Method* Find(const std::string& name) const { return _methods.Find(name); }

  private:
    template <class T>
    static constexpr bool isInfo = std::is_same_v<std::decay_t<T>, Realtime::MessageInfo>;

    template <class T>
    static std::decay_t<T> Argument(const Realtime::List& arguments, size_t index,
                                    const Realtime::MessageInfo& info) {
        if constexpr (isInfo<T>) {
            return info;
        } else if constexpr (std::is_same_v<std::decay_t<T>, Realtime::Value>) {
            return arguments[index];
        } else {
            return Finite(arguments[index].template As<std::decay_t<T>>());
        }
    }

    /// What is no number would spread from a position or a force into all that is computed from it.
    template <class T>
    static T Finite(T value) {
        double sum = 0;
        if constexpr (std::is_floating_point_v<T>) sum = value;
        if constexpr (std::is_same_v<T, Vector3>) sum = double(value.x) + value.y + value.z;
        if constexpr (std::is_same_v<T, Quaternion>) sum = double(value.x) + value.y + value.z + value.w;
        if (!std::isfinite(sum)) throw ArgumentError("an argument is no finite number");
        return value;
    }

    template <class Class, class... Parameters, size_t... Index>
    static void Invoke(Class& target, void (Class::*operation)(Parameters...),
                       const Realtime::List& arguments, const Realtime::MessageInfo& info,
                       std::index_sequence<Index...>) {
        constexpr size_t expected = sizeof...(Parameters) - (size_t(isInfo<Parameters>) + ... + 0);
        if (arguments.size() != expected) {
            throw ArgumentError(Format("{0} arguments came instead of {1}", arguments.size(), expected));
        }
        (target.*operation)(Argument<Parameters>(arguments, Index, info)...);
    }

    OrderedMap<std::string, Method> _methods;
};

}  // namespace Vornhelm::Tarnwick
