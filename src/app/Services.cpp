#include "app/Services.h"

#include <fcntl.h>
#include <signal.h>
#include <sys/file.h>
#include <sys/resource.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <tuple>

#include "app/Folders.h"
#include "engine/data/Files.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "engine/system/Process.h"
#include "servers/LocalServices.h"

namespace App {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto UnusedLife = 60s;
constexpr auto ReplacedLife = 1s;  // long enough for KeepConnected to open its next connection
constexpr const char* Ready = "The services are running";

std::filesystem::path LogFile(const Options& options) {
    return DataFolder(options) / "services.log";
}

/// Whether the program has been rebuilt, so that the next game should start the new services.
bool IsReplaced() {
    return !std::filesystem::exists(std::filesystem::read_symlink("/proc/self/exe"));
}

/// Held by the game that starts the services. Two games that did so at once would take each other's ports and
/// overwrite each other's log.
class StartLock {
  public:
    explicit StartLock(const std::atomic<bool>& isEnding) {
        std::filesystem::create_directories(DataFolder({}));
        _file = open((DataFolder({}) / "services.lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
        while (flock(_file, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK && !isEnding) {
            std::this_thread::sleep_for(10ms);
        }
    }
    ~StartLock() { close(_file); }
    StartLock(const StartLock&) = delete;

  private:
    int _file;
};

/// Raises the limit on open files. With the usual 1024, an attacker who keeps reconnecting could use up all
/// of them, and lock out new players.
void AllowManyConnections() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

using Vornhelm::Tarnwick::ServiceProtocol::Alert;
std::optional<Alert> RefusalOf(const Options& options) {
    if (options.isClosed) return Alert::Maintenance;
    if (options.wantsNewerGames) return Alert::UpdateNeeded;
    return std::nullopt;
}

}  // namespace

void RunServices(const Options& options) {
    // Block the signals before any thread starts, so that only this one receives them.
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    struct sigaction atHangUp {};
    sigaction(SIGHUP, nullptr, &atHangUp);
    if (atHangUp.sa_handler != SIG_IGN) sigaddset(&ending, SIGHUP);  // so that nohup works
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);
    signal(SIGPIPE, SIG_IGN);  // the program that read the output may have ended

    if (options.stopsWhenUnused) {  // nobody sees the output
        std::filesystem::create_directories(DataFolder(options));
        const std::string log = LogFile(options);
        std::ignore = std::freopen(log.c_str(), "w", stdout);
        dup2(fileno(stdout), fileno(stderr));
    }
    AllowManyConnections();
    const Servers::LocalServices services({.address = options.server,
                                           .store = DataFolder(options) / "services.db",
                                           .assets = AssetFolder(options) / "Services",
                                           .certificate = options.certificate,
                                           .key = options.key,
                                           .refusal = RefusalOf(options),
                                           .seed = options.seed});
    std::printf("%s at %s. Accounts are stored in %s. %s\n", Ready, options.server.c_str(),
                std::filesystem::absolute(DataFolder(options)).c_str(),
                Engine::IsThisMachine(options.server)
                    ? "Only games on this machine can connect."
                    : "Some of the traffic is not encrypted, so only use networks that you trust.");
    std::fflush(stdout);

    auto lastUse = Clock::now();
    const timespec pause{.tv_sec = 0, .tv_nsec = 100'000'000};
    while (sigtimedwait(&ending, nullptr, &pause) < 0) {
        if (services.ClientCount() > 0) lastUse = Clock::now();
        if (options.stopsWhenUnused && Clock::now() - lastUse > (IsReplaced() ? ReplacedLife : UnusedLife))
            break;
    }
}

SharedServices::SharedServices(const Options& options)
    : _options(options),
      _command{std::filesystem::canonical("/proc/self/exe"), "--services", "--while-used", "--assets",
               std::filesystem::absolute(AssetFolder(options))} {
    if (options.hasServer) return;
    StartIfNeeded();
    _thread = std::thread([this] { KeepConnected(); });
}

SharedServices::~SharedServices() {
    if (!_thread.joinable()) return;
    {
        std::lock_guard lock(_mutex);
        _isEnding = true;
        if (_connection) _connection->Close();
    }
    _thread.join();
}

void SharedServices::StartIfNeeded() {
    if (Servers::LocalServices::AreReachable(_options.server)) return;
    const StartLock lock(_isEnding);
    // Another game may have started them in the meantime.
    if (_isEnding || Servers::LocalServices::AreReachable(_options.server)) return;
    const std::filesystem::path log = LogFile({});
    std::filesystem::remove(log);
    const Engine::Process process(_command, true);

    std::string said;
    for (const auto end = Clock::now() + 5s; Clock::now() < end && !process.HasExited() && !_isEnding;) {
        said = Engine::AsText(Engine::ReadFile(log).value_or(Engine::Bytes()));
        if (said.find(Ready) != std::string::npos) return;  // an error message may precede it
        std::this_thread::sleep_for(10ms);
    }
    if (_isEnding) return;
    said = Engine::AsText(Engine::ReadFile(log).value_or(Engine::Bytes()));
    std::fprintf(stderr, "cannot start the services on this machine: %s\n", said.c_str());
}

/// Keeps a silent connection open, which makes this game one of the services' clients even before the player
/// has reached the menu. The services close such a connection after a while, and the next one follows.
void SharedServices::KeepConnected() {
    while (!_isEnding) {
        try {
            auto connection =
                Engine::TcpSocket::Connect(_options.server, Servers::BackendServer::Settings().port, 1s);
            {
                std::lock_guard lock(_mutex);
                if (_isEnding) return;
                _connection = std::move(connection);
            }
            char byte;
            _connection->Read(&byte, 1);
        } catch (const Engine::SocketError&) {
            Engine::Guard("starting the services", [this] { StartIfNeeded(); });
        }
        // Services that are full close a new connection at once. Retrying without a pause would lock out
        // everyone on this machine.
        if (!_isEnding) std::this_thread::sleep_for(100ms);
    }
}

}  // namespace App
