#include "tarnwick/backend/client/engine/BrannicEngineBridge.h"

#include "engine/runtime/Journal.h"
#include "engine/runtime/TcpSocket.h"
#include "tarnwick/backend/client/core/BrannicClient.h"
#include "tarnwick/backend/rpc/RpcException.h"
#include "tarnwick/backend/rpc/RpcLog.h"

namespace Vornhelm::Brannic {

FIELDS(BrannicEngineBridge)

namespace {

constexpr const char* Tag = "backend: ";

class JournalLogger : public RpcSupport::IRpcLogger {
  public:
    void Debug(const std::string& message) override { Engine::Journal::Info(Tag + message); }
    void Error(const std::string& message) override { Engine::Journal::Error(Tag + message); }
    void Exception(const std::exception_ptr& error) override {
        try {
            std::rethrow_exception(error);
        } catch (const Engine::SocketError&) {
            Debug(Engine::Describe(error));  // networks break, and the caller is told
        } catch (const RpcSupport::RpcConnectionException&) {
            Debug(Engine::Describe(error));
        } catch (const Engine::OperationCancelledError&) {
            Debug(Engine::Describe(error));
        } catch (...) {
            Error(Engine::Describe(error));
        }
    }
};

}  // namespace

void BrannicEngineBridge::WhenCreated() {
    GetObject()->KeepAcrossScenes();
    RpcSupport::RpcLog::SetLogger(std::make_shared<JournalLogger>());
}

void BrannicEngineBridge::WhenPaused(bool isPaused) {
    if (!BrannicClient::IsInitialized() || !BrannicClient::Instance()->IsConnected()) return;
    Engine::Journal::Info(Tag + std::string(isPaused ? "the game is paused" : "the game continues"));
}

void BrannicEngineBridge::WhenDestroyed() {
    BrannicClient::Shutdown();
    RpcSupport::RpcLog::SetLogger(nullptr);
}

}  // namespace Vornhelm::Brannic
