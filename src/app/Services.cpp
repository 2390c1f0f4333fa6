#include "app/Services.h"

#include <signal.h>

#include <chrono>
#include <cstdio>
#include <thread>
#include <tuple>

#include "app/Folders.h"
#include "engine/system/Process.h"
#include "servers/LocalServices.h"

namespace App {
namespace {

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

constexpr auto kUnusedLife = 60s;

bool IsOnThisMachine(const std::string& host) {
    return host.starts_with("127.") || host == "localhost";
}

using Vornhelm::Tarnwick::ServiceProtocol::Alert;
std::optional<Alert> RefusalOf(const Options& options) {
    if (options.isClosed) return Alert::Maintenance;
    if (options.wantsNewerGames) return Alert::UpdateNeeded;
    return std::nullopt;
}

}  // namespace

void RunServices(const Options& options) {
    // Blocked before there are threads, so that only this one gets them.
    sigset_t ending;
    sigemptyset(&ending);
    sigaddset(&ending, SIGINT);
    sigaddset(&ending, SIGTERM);
    sigaddset(&ending, SIGHUP);
    pthread_sigmask(SIG_BLOCK, &ending, nullptr);

    if (options.endsUnused) {  // nobody sees what they print
        std::filesystem::create_directories(DataFolder(options));
        std::ignore = std::freopen((DataFolder(options) / "services.log").c_str(), "w", stderr);
    }
    const Servers::LocalServices services({.address = options.server,
                                           .store = DataFolder(options) / "services.db",
                                           .assets = AssetFolder(options) / "Services",
                                           .certificate = options.certificate,
                                           .key = options.key,
                                           .refusal = RefusalOf(options)});
    std::printf("The services listen at %s. %s\n", options.server.c_str(),
                IsOnThisMachine(options.server)
                    ? "Only games on this machine can use them."
                    : "Part of their traffic is not encrypted: use them in networks that you trust.");
    std::fflush(stdout);

    auto lastUse = Clock::now();
    const timespec pause{.tv_sec = 1, .tv_nsec = 0};
    while (sigtimedwait(&ending, nullptr, &pause) < 0) {
        if (services.ClientCount() > 0) lastUse = Clock::now();
        if (options.endsUnused && Clock::now() - lastUse > kUnusedLife) break;
    }
}

void EnsureServices(const Options& options) {
    if (options.hasServer || Servers::LocalServices::Answer(options.server)) return;
    const std::string program = std::filesystem::canonical("/proc/self/exe");
    const std::string assets = std::filesystem::absolute(AssetFolder(options));
    const Engine::Process process({program, "--services", "--while-used", "--assets", assets}, true);
    for (const auto end = Clock::now() + 5s; Clock::now() < end && !process.HasExited();) {
        if (Servers::LocalServices::Answer(options.server)) return;
        std::this_thread::sleep_for(10ms);
    }
}

}  // namespace App
