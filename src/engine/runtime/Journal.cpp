#include "engine/runtime/Journal.h"

#include <cstdio>
#include <mutex>
#include <utility>

#include "engine/runtime/Error.h"

namespace Engine {
namespace {

/// The first errors tell the most. Later ones must not fill the memory of a game that runs for hours.
constexpr size_t MaxErrors = 1000;

struct State {
    std::mutex mutex;
    bool enabled = true;
    bool printsErrors = false;
    std::vector<std::string> errors;
};

State& Shared() {
    static State* const state = new State;  // never destroyed: threads and statics write until the end
    return *state;
}

void Print(std::string_view text) {
    std::fprintf(stderr, "%.*s\n", int(text.size()), text.data());
}

}  // namespace

void Journal::Info(std::string_view text) {
    std::lock_guard lock(Shared().mutex);
    if (Shared().enabled) Print(text);
}

void Journal::Error(std::string_view text) {
    std::lock_guard lock(Shared().mutex);
    if (Shared().enabled || Shared().printsErrors) Print("error: " + std::string(text));
    if (Shared().errors.size() < MaxErrors) Shared().errors.emplace_back(text);
}

void Journal::Record(const std::exception_ptr& error, std::string_view where) {
    Error(std::string(where) + ": " + Describe(error));
}

bool Journal::IsEnabled() {
    std::lock_guard lock(Shared().mutex);
    return Shared().enabled;
}

void Journal::SetEnabled(bool enabled) {
    std::lock_guard lock(Shared().mutex);
    Shared().enabled = enabled;
}

void Journal::SetPrintsErrors(bool printsErrors) {
    std::lock_guard lock(Shared().mutex);
    Shared().printsErrors = printsErrors;
}

std::vector<std::string> Journal::Errors() {
    std::lock_guard lock(Shared().mutex);
    return Shared().errors;
}

std::vector<std::string> Journal::TakeErrors() {
    std::lock_guard lock(Shared().mutex);
    return std::exchange(Shared().errors, {});
}

}  // namespace Engine
