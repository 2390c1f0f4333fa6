#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// The engine's log and its list of errors. All of it can be used from any thread.
///
/// Lines go to the standard error stream while the journal is enabled. Errors are kept in a list besides,
/// whatever that flag says: error lines, and every exception that left a call from the engine into the game.
/// Tests and driven games read the list.
class Journal {
  public:
    static void Info(std::string_view text);
    static void Error(std::string_view text);
    /// Keeps an exception that nobody handled. `where` says in which call: "EachFrame of Dialog".
    static void Record(const std::exception_ptr& error, std::string_view where);

    static bool IsEnabled();
    static void SetEnabled(bool enabled);
    /// Prints each new error even while the journal is disabled.
    static void SetPrintsErrors(bool printsErrors);

    static std::vector<std::string> Errors();
    /// The list so far; it is empty afterwards.
    static std::vector<std::string> TakeErrors();
};

/// A call from the engine into game code: an error that leaves it is recorded and ends only this call.
/// Returns whether the call went through.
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
