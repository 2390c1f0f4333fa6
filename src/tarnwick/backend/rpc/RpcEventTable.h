#pragma once

#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <type_traits>

#include "protocol/backend/RpcCodecFactory.h"

namespace Vornhelm::RpcSupport {

/// Maps events to the operations of a listener.
///
///     RpcEventTable AdsRemoteEventListener::EventTable() {
///         RpcEventTable table("AdsRemoteEventListener");
///         table.Add("onAdRewarded", this, &AdsRemoteEventListener::OnAdRewarded);
///         return table;
///     }
class RpcEventTable {
  public:
    explicit RpcEventTable(std::string listenerName);

    template <class Listener, class... Parameters>
    void Add(const std::string& eventName, Listener* listener, void (Listener::*operation)(Parameters...)) {
        Handler handler;
        handler.parameterCount = sizeof...(Parameters);
        handler.call = [listener, operation](const Arguments& arguments) {
            Call(listener, operation, arguments, std::index_sequence_for<Parameters...>());
        };
        Add(eventName, std::move(handler));
    }

    bool Handles(const Protobuf::EventResponse& event) const;
    /// Decodes the parameters and calls the operation. Errors are logged.
    void Dispatch(const Protobuf::EventResponse& event) const;

  private:
    using Arguments = google::protobuf::RepeatedPtrField<Protobuf::RpcValue>;
    struct Handler {
        int parameterCount = 0;
        std::function<void(const Arguments&)> call;
    };

    template <class Listener, class... Parameters, size_t... I>
    static void Call(Listener* listener, void (Listener::*operation)(Parameters...),
                     const Arguments& arguments, std::index_sequence<I...>) {
        // Decode all of them before the operation runs.
        std::tuple<std::remove_cvref_t<Parameters>...> values{
            Decode<std::remove_cvref_t<Parameters>>(arguments[int(I)])...};
        (listener->*operation)(std::get<I>(values)...);
    }

    /// Decodes a missing text as an empty one.
    template <class T>
    static T Decode(const Protobuf::RpcValue& argument) {
        if constexpr (std::is_same_v<T, std::string>) {
            return ResultDecoder<std::optional<T>>::Decode(argument).value_or("");
        } else {
            return ResultDecoder<T>::Decode(argument);
        }
    }

    void Add(const std::string& eventName, Handler handler);

    std::string _listenerName;
    std::map<std::string, Handler, std::less<>> _handlers;
};

}  // namespace Vornhelm::RpcSupport
