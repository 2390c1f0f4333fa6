#include "tarnwick/backend/rpc/RpcLog.h"

#include <cstdio>
#include <mutex>

#include "engine/runtime/Error.h"

namespace Vornhelm::RpcSupport {

class RpcLog::DefaultLogger : public IRpcLogger {
  public:
    void Debug(const std::string& message) override { Write(stdout, message); }
    void Error(const std::string& message) override { Write(stderr, message); }
    void Exception(const std::exception_ptr& error) override { Write(stderr, Engine::Describe(error)); }

  private:
    static void Write(FILE* stream, const std::string& line) {
        std::fputs((line + "\n").c_str(), stream);
        std::fflush(stream);
    }
};

namespace {

// Threads may still log while the process ends, so this is never destroyed.
struct Sink {
    std::mutex mutex;
    std::shared_ptr<IRpcLogger> logger;
};

Sink& CurrentSink() {
    static Sink& sink = *new Sink;
    return sink;
}

}  // namespace

std::atomic<bool> RpcLog::DebugEnabled = false;

std::shared_ptr<IRpcLogger> RpcLog::Logger() {
    Sink& sink = CurrentSink();
    std::lock_guard lock(sink.mutex);
    if (!sink.logger) sink.logger = std::make_shared<DefaultLogger>();
    return sink.logger;
}

void RpcLog::SetLogger(std::shared_ptr<IRpcLogger> logger) {
    Sink& sink = CurrentSink();
    std::lock_guard lock(sink.mutex);
    sink.logger.swap(logger);
}

void RpcLog::Debug(const std::string& message) {
    if (DebugEnabled) Logger()->Debug(message);
}

void RpcLog::Error(const std::string& message) {
    Logger()->Error(message);
}

void RpcLog::Exception(const std::exception_ptr& error) {
    Logger()->Exception(error);
}

}  // namespace Vornhelm::RpcSupport
