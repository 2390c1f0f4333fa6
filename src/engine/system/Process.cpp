#include "engine/system/Process.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <mutex>
#include <optional>
#include <system_error>
#include <thread>

#include "engine/runtime/Journal.h"

namespace Engine {

struct Process::State {
    pid_t id = 0;
    mutable std::mutex mutex;
    std::optional<int> exitCode;
    Event<> exited;

    void WaitForEnd() {
        siginfo_t info{};
        while (waitid(P_PID, id, &info, WEXITED | WNOWAIT) < 0 && errno == EINTR) {
        }
        {
            // From here on, another process may get the same id, so Terminate must no longer use it.
            std::lock_guard lock(mutex);
            waitpid(id, nullptr, 0);
            exitCode = info.si_code == CLD_EXITED ? info.si_status : 128 + info.si_status;
        }
        Guard("the end of a process", [this] { exited.Raise(); });
    }
};

Process::Process(std::vector<std::string> command, bool stays) : _state(std::make_shared<State>()) {
    if (command.empty()) throw ArgumentError("a process needs a program");
    std::vector<char*> arguments;
    for (std::string& argument : command) arguments.push_back(argument.data());
    arguments.push_back(nullptr);

    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    if (stays) {
        posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
        posix_spawn_file_actions_addopen(&files, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    }
    const int error = posix_spawnp(&_state->id, arguments[0], &files, &attributes, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    posix_spawnattr_destroy(&attributes);
    if (error) {
        throw InvalidOperationError("cannot start " + command[0] + ": " +
                                    std::generic_category().message(error));
    }
    std::thread([state = _state] { state->WaitForEnd(); }).detach();
}

bool Process::HasExited() const {
    std::lock_guard lock(_state->mutex);
    return _state->exitCode.has_value();
}

int Process::ExitCode() const {
    std::lock_guard lock(_state->mutex);
    if (!_state->exitCode) throw InvalidOperationError("the process is still running");
    return *_state->exitCode;
}

Event<>& Process::Exited() {
    return _state->exited;
}

void Process::Terminate() {
    std::lock_guard lock(_state->mutex);
    if (!_state->exitCode) kill(_state->id, SIGTERM);
}

}  // namespace Engine
