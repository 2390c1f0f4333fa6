#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// The engine's log and its list of errors. Can be used from any thread.
///
/// Lines are written to standard error while the journal is enabled. Up to a thousand errors are kept in a
/// list even while it is disabled. Tests and games driven by a script read the list.
class Journal {
  public:
    static void Info(std::string_view text);
    static void Error(std::string_view text);
    /// Records an exception as an error. Its text begins with `where`, for example "EachFrame of Dialog".
    static void Record(const std::exception_ptr& error, std::string_view where);

    static bool IsEnabled();
    static void SetEnabled(bool enabled);
    /// Sets whether errors are printed even while the journal is disabled.
    static void SetPrintsErrors(bool printsErrors);

    static std::vector<std::string> Errors();
    /// Returns the errors so far and empties the list.
    static std::vector<std::string> TakeErrors();
};

/// Calls code whose errors must not stop the caller: an exception is recorded and ends only this call.
/// Returns whether the call succeeded.
template <class Call>
bool Guard(std::string_view where, Call&& call) noexcept {
    try {
        call();
        return true;
    } catch (...) {
        Journal::Record(std::current_exception(), where);
        return false;
    }
}

}  // namespace Engine
