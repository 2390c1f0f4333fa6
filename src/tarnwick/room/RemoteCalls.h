#pragma once

#include <any>
#include <cmath>
#include <functional>

#include "realtime/View.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Whose calls count. Those of others are ignored, on all clients alike, so that the copies of an object
/// agree.
enum class CallableBy {
    Anybody,
    Owner,            // the player whose object it is
    Master,           // who was master client when the server put the call in order
    OwnerOfArgument,  // the first argument is the id of a view, which must be one of the caller's own
};

/// What lasts has to be the same for those who join later. It counts only when it is called with
/// `CallBuffered`: a changed game could else be dead, or have dropped a weapon, for a part of the players.
enum class CallEffect { Passes, Lasts };

/// Arguments that become a parameter without losing a part of their value.
template <class Argument, class Parameter>
concept LosslessFor = std::convertible_to<const Argument&, Parameter> && requires(const Argument& argument) {
    Parameter{argument};
};

/// The operations of a component that other players may call, each with its name on the way, with who may
/// call it, and whether its effect lasts:
///
///     class Door : public NetworkBehavior, public RemoteCallReceiver {
///       public:
///         void Open(float speed) { NetworkView()->Call(&Door::OpenViaServer, speed); }
///         void Lock() { NetworkView()->CallBuffered(&Door::LockViaServer); }  // also for who joins later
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
/// An operation takes what a `Realtime::Value` can hold and, if it wants to, the call's information as its
/// last parameter. It runs on all clients, the caller included, in the order of the room. Types and number of
/// the arguments were checked and numbers are finite; ranges and indices are the operation's own care. An
/// error that leaves it is recorded with the names of call and object, and ends only this call.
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
    /// Those of a base class and further ones.
    RemoteCalls(const RemoteCalls& base, std::initializer_list<Method> methods) : RemoteCalls(base) {
        for (const Method& method : methods) _methods.Set(method.name, method);
    }

    const Method* Find(const std::string& name) const { return _methods.Find(name); }

    /// Under which name an operation travels; KeyNotFoundError when it is not listed.
    template <class Operation>
    const std::string& NameOf(Operation operation) const {
        for (const auto& [name, method] : _methods) {
            const auto* const listed = std::any_cast<Operation>(&method.operation);
            if (listed && *listed == operation) return name;
        }
        throw KeyNotFoundError("an operation is called that is not among the remote calls: " +
                               Engine::NameOf(typeid(Operation)));
    }

    /// What an operation takes from its caller.
    template <class... Parameters>
    class Signature {
      public:
        static constexpr size_t Count = sizeof...(Parameters) - (size_t(isInfo<Parameters>) + ... + 0);

        /// Whether these arguments are the right ones: as many as asked for, and none that would lose a part
        /// of its value on the way, like a double for a float.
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
