#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/runtime/TcpSocket.h"
#include "protocol/backend/RpcCodecFactory.h"

/// Plays the backend's server for one client at a time: it gives prepared answers, sends events, and does
/// whatever else a test needs on the wire.
class ScriptedPeer {
  public:
    using RpcRequest = Vornhelm::RpcSupport::Protobuf::RpcRequest;
    using RpcResponse = Vornhelm::RpcSupport::Protobuf::RpcResponse;
    using RpcValue = Vornhelm::RpcSupport::Protobuf::RpcValue;
    /// Fills the result or the error; the ID is already set.
    using Answer = std::function<void(const RpcRequest&, RpcResponse&)>;

    /// Port 0 picks a free one.
    explicit ScriptedPeer(const std::string& host = "127.0.0.1", int port = 0);
    ~ScriptedPeer();

    std::string Host() const { return _host; }
    int Port() const { return _listener.Port(); }

    // Answers. A method without one gets an empty result.

    void On(const std::string& method, Answer answer);
    template <class T>
    void Returns(const std::string& method, const T& result) {
        On(method, [value = Encode(result)](const RpcRequest&, RpcResponse& response) {
            *response.mutable_result() = value;
        });
    }
    void Fails(const std::string& method, int code, std::int64_t id = 0);
    /// Answers with an unknown ID, so that calls of the method keep waiting.
    void Ignores(const std::string& method);
    void SetAnswersHeartbeats(bool answersHeartbeats) { _answersHeartbeats = answersHeartbeats; }

    // Requests and counts so far.

    std::vector<RpcRequest> Requests() const;
    /// Returns the last request of that method. Fails the test if there is none.
    RpcRequest Request(const std::string& method) const;
    int HeartbeatCount() const { return _heartbeatCount; }
    int ClientCount() const { return _clientCount; }

    // Actions of its own.

    template <class... Arguments>
    void Push(const std::string& listener, const std::string& event, const Arguments&... arguments) {
        PushValues(listener, event, {Encode(arguments)...});
    }
    void PushValues(const std::string& listener, const std::string& event,
                    const std::vector<RpcValue>& values);
    void SendFrame(const std::string& payload);
    void SendBytes(const std::string& bytes);
    /// Closes the connection to the client.
    void Drop();

    // Conversion of values.

    template <class T>
    static RpcValue Encode(const T& value) {
        return Vornhelm::RpcSupport::ParameterEncoder<T>::Encode(value);
    }
    /// Returns one argument of a request.
    template <class T>
    static T Argument(const RpcRequest& request, int index) {
        return Vornhelm::RpcSupport::ResultDecoder<T>::Decode(request.arguments(index));
    }

  private:
    void Run();
    void Serve(Engine::TcpSocket& client);

    std::string _host;
    Engine::TcpListener _listener;
    mutable std::mutex _mutex;
    std::map<std::string, Answer> _answers;
    std::vector<RpcRequest> _requests;
    std::shared_ptr<Engine::TcpSocket> _client;
    std::atomic<bool> _answersHeartbeats = true;
    std::atomic<int> _heartbeatCount = 0;
    std::atomic<int> _clientCount = 0;
    std::thread _thread;
};

/// Waits at most half a minute until the condition is true, and returns whether it is.
bool Eventually(const std::function<bool()>& condition);
