#pragma once

#include <any>
#include <cmath>
#include <functional>

#include "realtime/View.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Whose calls are accepted. All clients ignore all other calls, so that the copies of an object agree.
enum class CallableBy {
    Anybody,
    Owner,            // the player who owns the object
    Master,           // the master client at the moment when the server put the call in order
    OwnerOfArgument,  // the first argument is the id of a view that the caller must own
};

/// Lasting effects must be the same for players who join later, so such calls only count if they are made
/// with `CallBuffered`. Otherwise, a player with a modified client could be dead, or have dropped a weapon,
/// for some of the others only.
enum class CallEffect { Passes, Lasts };

/// Arguments that can become a parameter without losing a part of their value.
template <class Argument, class Parameter>
concept LosslessFor = std::convertible_to<const Argument&, Parameter> && requires(const Argument& argument) {
    Parameter{argument};
};

/// The operations of a component that other players may call: the name under which each is sent, who may call
/// it, and whether its effect lasts:
///
///     class Door : public NetworkBehavior, public RemoteCallReceiver {
///       public:
///         void Open(float speed) { NetworkView()->Call(&Door::OpenViaServer, speed); }
///         void Lock() { NetworkView()->CallBuffered(&Door::LockViaServer); }  // also for late joiners
///
///         const RemoteCalls& GetRemoteCalls() const override {
///             static const auto& calls =
///                 *new RemoteCalls{{"OpenViaServer", &Door::OpenViaServer, CallableBy::Anybody},
///                                  {"LockViaServer", &Door::LockViaServer, CallableBy::Owner,
///                                   CallEffect::Lasts}};
///             return calls;
///         }
///
///       private:
///         void OpenViaServer(float speed, const Realtime::MessageInfo& info);
///         void LockViaServer();
///     };
///
/// Parameters can have any type that a `Realtime::Value` can hold. The last parameter can be the call's
/// information. An operation runs on all clients, including the caller, in the room's order. The number and
/// types of the arguments have been checked, and numbers are finite, except inside lists and tables. Ranges
/// and indices must be checked by the operation itself. If it throws, the error is recorded with the names of
/// the call and the object, and ends only this call.
class RemoteCalls {
  private:
    template <class T>
    static constexpr bool isInfo = std::is_same_v<std::decay_t<T>, Realtime::MessageInfo>;

  public:
    struct Method {
        template <class Class, class... Parameters>
        Method(std::string methodName, void (Class::*method)(Parameters...), CallableBy whoMayCall,
               CallEffect whatItDoes = CallEffect::Passes)
            : name(std::move(methodName)),
              callableBy(whoMayCall),
              effect(whatItDoes),
              operation(method),
              run([method](Component& target, const Realtime::List& arguments,
                           const Realtime::MessageInfo& info) {
                  Invoke(dynamic_cast<Class&>(target), method, arguments, info,
                         std::index_sequence_for<Parameters...>());
              }) {}

        bool IsAllowed(const Realtime::List& arguments, const Realtime::MessageInfo& info) const {
            if (effect == CallEffect::Lasts && !info.isBuffered) return false;
            switch (callableBy) {
                case CallableBy::Anybody:
                    return true;
                case CallableBy::Owner:
                    return info.view && info.view->OwnerActorNumber() == info.senderActorNumber;
                case CallableBy::Master:
                    return info.senderWasMaster;
                case CallableBy::OwnerOfArgument:
                    return !arguments.empty() && arguments[0].Is<int32_t>() &&
                           Realtime::View::OwnerOf(arguments[0].As<int32_t>()) == info.senderActorNumber;
            }
            return false;
        }

        std::string name;
        CallableBy callableBy;
        CallEffect effect;
        std::any operation;
        std::function<void(Component&, const Realtime::List&, const Realtime::MessageInfo&)> run;
    };

    RemoteCalls() = default;
    RemoteCalls(std::initializer_list<Method> methods) {
        for (const Method& method : methods) _methods.Add(method.name, method);
    }
    /// Takes those of a base class and adds further ones.
    RemoteCalls(const RemoteCalls& base, std::initializer_list<Method> methods) : RemoteCalls(base) {
        for (const Method& method : methods) _methods.Set(method.name, method);
    }

    const Method* Find(const std::string& name) const { return _methods.Find(name); }

    /// Returns the name under which an operation is sent. Throws KeyNotFoundError if it is not listed.
    template <class Operation>
    const std::string& NameOf(Operation operation) const {
        for (const auto& [name, method] : _methods) {
            const auto* const listed = std::any_cast<Operation>(&method.operation);
            if (listed && *listed == operation) return name;
        }
        throw KeyNotFoundError("this operation is not listed among the remote calls: " +
                               Engine::NameOf(typeid(Operation)));
    }

    /// The arguments that an operation takes from its caller.
    template <class... Parameters>
    class Signature {
      public:
        static constexpr size_t Count = sizeof...(Parameters) - (size_t(isInfo<Parameters>) + ... + 0);

        /// Whether these arguments match: the number is right, and none would lose a part of its value, like
        /// a double that is passed for a float.
        template <class... Arguments>
        static constexpr bool Takes() {
            if constexpr (sizeof...(Arguments) != Count)
                return false;
            else
                return AllFit<Arguments...>(std::index_sequence_for<Arguments...>());
        }
        template <class... Arguments>
        static Realtime::List Pack(const Arguments&... arguments) {
            return PackAll(std::index_sequence_for<Arguments...>(), arguments...);
        }

      private:
        template <size_t Index>
        using Parameter = std::decay_t<std::tuple_element_t<Index, std::tuple<Parameters...>>>;

        template <class... Arguments, size_t... Index>
        static constexpr bool AllFit(std::index_sequence<Index...>) {
            return (LosslessFor<Arguments, Parameter<Index>> && ...);
        }
        template <size_t... Index, class... Arguments>
        static Realtime::List PackAll(std::index_sequence<Index...>, const Arguments&... arguments) {
            return {ToValue<Parameter<Index>>(arguments)...};
        }
        template <class T>
        static Realtime::Value ToValue(const T& argument) {
            return Realtime::Value(argument);
        }
    };

  private:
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

    /// NaN and infinity would spread from a position or a force to everything that is computed from it.
    template <class T>
    static T Finite(T value) {
        double sum = 0;
        if constexpr (std::is_floating_point_v<T>) sum = value;
        if constexpr (std::is_same_v<T, Vector3>) sum = double(value.x) + value.y + value.z;
        if constexpr (std::is_same_v<T, Quaternion>) sum = double(value.x) + value.y + value.z + value.w;
        if (!std::isfinite(sum)) throw ArgumentError("an argument is not a finite number");
        return value;
    }

    template <class Class, class... Parameters, size_t... Index>
    static void Invoke(Class& target, void (Class::*operation)(Parameters...),
                       const Realtime::List& arguments, const Realtime::MessageInfo& info,
                       std::index_sequence<Index...>) {
        static_assert(((!isInfo<Parameters> || Index + 1 == sizeof...(Parameters)) && ...),
                      "the call's information comes last");
        constexpr size_t expected = Signature<Parameters...>::Count;
        if (arguments.size() != expected) {
            throw ArgumentError(Format("{0} arguments came instead of {1}", arguments.size(), expected));
        }
        (target.*operation)(Argument<Parameters>(arguments, Index, info)...);
    }

    OrderedMap<std::string, Method> _methods;
};

}  // namespace Vornhelm::Tarnwick
