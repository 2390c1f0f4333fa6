#pragma once

#include "tarnwick/core/CoroutineAsyncBridge.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/room/RoomCallbackDispatch.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/room/RoomService.h"

namespace Vornhelm::Tarnwick::Room {

/// One request to the room service as a task. The operation is a component on an object of its own, and
/// listens to the room's callbacks until one of them sets its result. There is no time limit, because every
/// accepted request ends with a callback.
///
/// Two operations must not run at once: both would receive the same callbacks. Callers use `RoomOperations`.
template <class T>
class AsyncOperation : public RoomBehavior {
  public:
    static Ref<T> Create() {
        const auto operation = SceneObject::CreateWith<T>(NameOf(typeid(T)));
        operation->GetObject()->KeepAcrossScenes();
        RoomCallbackDispatch::Targets().Add(operation);
        return operation;
    }

  protected:
    void SetSuccess() { _result = RoomOperationResult(); }
    void SetFailure(const Error& error) { _result = RoomOperationResult(error.ToPointer()); }
    /// Sets an error of type E from the parameters of a callback: error code and text.
    template <class E>
    void SetFailure(const Realtime::ListRef& codeAndMessage) {
        const Realtime::List& values = *codeAndMessage;
        const Realtime::Value& text = values.at(1);
        SetFailure(E(values.at(0).As<int16_t>(),
                     text.IsNull() ? std::nullopt : std::optional(text.As<std::string>())));
    }

    /// Ends the operation: at once with the refusal if the client did not accept the request, otherwise when
    /// a callback has set the result.
    Task<> Finish(bool isAccepted, std::exception_ptr refusal) {
        if (isAccepted) {
            co_await WaitForResult();
        } else {
            _result = RoomOperationResult(std::move(refusal));
        }
        Done();
    }
    Task<> FinishWithPeerState(bool isAccepted, const char* refusal) {
        return Finish(isAccepted,
                      isAccepted
                          ? nullptr
                          : WrongPeerStateException(refusal, RoomService::Client().PeerState()).ToPointer());
    }

    Routine WaitForResult() {
        while (!_result) co_yield Wait::Seconds(PollInterval);
    }

    /// Destroys the operation's object, and throws the error if there is one.
    void Done() {
        Destroy(GetObject());
        if (!_result->IsSuccess()) std::rethrow_exception(_result->Exception());
    }

    void WhenDestroyed() override { RoomCallbackDispatch::Targets().Remove(Ref<RoomCallbacks>(this)); }

  private:
    static constexpr float PollInterval = 0.1f;
    std::optional<RoomOperationResult> _result;
};

}  // namespace Vornhelm::Tarnwick::Room
