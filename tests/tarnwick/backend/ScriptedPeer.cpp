#include "tarnwick/backend/ScriptedPeer.h"

#include <gtest/gtest.h>

#include "protocol/backend/RpcFraming.h"
#include "tarnwick/backend/rpc/RpcConnection.h"

using namespace Vornhelm::RpcSupport;

ScriptedPeer::ScriptedPeer(const std::string& host, int port)
    : _host(host), _listener(host, port), _thread([this] { Run(); }) {}

ScriptedPeer::~ScriptedPeer() {
    _listener.Close();
    Drop();
    _thread.join();
}

void ScriptedPeer::On(const std::string& method, Answer answer) {
    std::lock_guard lock(_mutex);
    _answers[method] = std::move(answer);
}

void ScriptedPeer::Fails(const std::string& method, int code, std::int64_t id) {
    On(method, [=](const RpcRequest&, RpcResponse& response) {
        response.mutable_error()->set_code(code);
        response.mutable_error()->set_id(id);
    });
}

void ScriptedPeer::Ignores(const std::string& method) {
    On(method, [](const RpcRequest&, RpcResponse& response) { response.set_id("nobody"); });
}

std::vector<ScriptedPeer::RpcRequest> ScriptedPeer::Requests() const {
    std::lock_guard lock(_mutex);
    return _requests;
}

ScriptedPeer::RpcRequest ScriptedPeer::Request(const std::string& method) const {
    const auto requests = Requests();
    for (auto request = requests.rbegin(); request != requests.rend(); ++request) {
        if (request->method() == method) return *request;
    }
    ADD_FAILURE() << method << " was not called";
    return {};
}

void ScriptedPeer::PushValues(const std::string& listener, const std::string& event,
                              const std::vector<RpcValue>& values) {
    Protobuf::RpcFrame frame;
    frame.mutable_event()->set_listener(listener);
    frame.mutable_event()->set_eventname(event);
    for (const RpcValue& value : values) *frame.mutable_event()->add_arguments() = value;
    SendFrame(frame.SerializeAsString());
}

void ScriptedPeer::SendFrame(const std::string& payload) {
    SendBytes(FrameBytes(payload));
}

void ScriptedPeer::SendBytes(const std::string& bytes) {
    // A client that has just connected may not have been accepted yet.
    EXPECT_TRUE(Eventually([this] {
        std::lock_guard lock(_mutex);
        return _client != nullptr;
    }));
    std::lock_guard lock(_mutex);
    if (_client) _client->Write(bytes.data(), bytes.size());
}

void ScriptedPeer::Drop() {
    std::lock_guard lock(_mutex);
    if (_client) _client->Close();
}

void ScriptedPeer::Run() {
    while (std::shared_ptr<Engine::TcpSocket> client = _listener.Accept()) {
        {
            std::lock_guard lock(_mutex);
            _client = client;
        }
        ++_clientCount;
        try {
            Serve(*client);
        } catch (const Engine::SocketError&) {
        }
    }
}

void ScriptedPeer::Serve(Engine::TcpSocket& client) {
    const auto read = [&client](size_t size) {
        std::string bytes(size, 0);
        for (size_t begin = 0; begin < size;) {
            const size_t count = client.Read(bytes.data() + begin, size - begin);
            if (count == 0) throw Engine::SocketError("closed");
            begin += count;
        }
        return bytes;
    };
    while (true) {
        const std::string payload = read(size_t(FrameLength(read(FrameHeaderSize).data())));
        if (payload.size() < SmallestMessage) {
            ++_heartbeatCount;
            if (!_answersHeartbeats) continue;
            // Over the internet, an answer can arrive after the client's next check.
            std::this_thread::sleep_for(RpcConnection::PollInterval + std::chrono::milliseconds(10));
            SendFrame(payload);
            continue;
        }
        RpcRequest request;
        EXPECT_TRUE(request.ParseFromString(payload));
        Answer answer;
        {
            std::lock_guard lock(_mutex);
            _requests.push_back(request);
            const auto known = _answers.find(request.method());
            if (known != _answers.end()) answer = known->second;
        }
        Protobuf::RpcFrame frame;
        frame.mutable_response()->set_id(request.id());
        if (answer) {
            answer(request, *frame.mutable_response());
        } else {
            frame.mutable_response()->mutable_result();
        }
        SendFrame(frame.SerializeAsString());
    }
}

bool Eventually(const std::function<bool()>& condition) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return true;
}
