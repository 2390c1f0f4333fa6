#pragma once

#include <atomic>
#include <exception>
#include <memory>
#include <string>

namespace Vornhelm::RpcSupport {

/// Receives the log lines of the backend connection. Called from any thread, even from several at once.
class IRpcLogger {
  public:
    virtual ~IRpcLogger() = default;
    virtual void Debug(const std::string& message) = 0;
    virtual void Error(const std::string& message) = 0;
    virtual void Exception(const std::exception_ptr& error) = 0;
};

/// The log of the backend connection, one for the process.
class RpcLog {
  public:
    /// Writes debug lines to the standard output and the rest to the standard error stream.
    class DefaultLogger;

    /// Off by default. Check this before composing a debug text.
    static std::atomic<bool> DebugEnabled;

    /// Never null; setting null restores the default.
    static std::shared_ptr<IRpcLogger> Logger();
    static void SetLogger(std::shared_ptr<IRpcLogger> logger);

    static void Debug(const std::string& message);
    static void Error(const std::string& message);
    static void Exception(const std::exception_ptr& error);
};

}  // namespace Vornhelm::RpcSupport
