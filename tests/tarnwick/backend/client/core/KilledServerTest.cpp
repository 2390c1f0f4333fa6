#include <gtest/gtest.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>

#include "engine/runtime/Guid.h"
#include "protocol/backend/Statistics.pb.h"
#include "servers/backend/BackendServer.h"
#include "servers/store/Store.h"
#include "tarnwick/backend/client/ClientFixture.h"
#include "tarnwick/backend/client/services/StatsService.h"
#include "tarnwick/backend/client/services/StorageService.h"
#include "tarnwick/backend/rpc/RpcException.h"

using namespace Vornhelm::Brannic;

namespace {

/// A backend server in a process of its own. Create it before the test starts any threads. It serves clients
/// after Start.
class ServerProcess {
  public:
    ServerProcess(const std::filesystem::path& file, const std::string& address) {
        int start[2];
        if (pipe(start) != 0) throw Engine::InvalidOperationError("no pipe");
        _process = fork();
        if (_process == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);  // a failed test leaves no process behind
            char told = 0;
            if (read(start[0], &told, 1) != 1) _exit(1);
            Servers::Store store(file);
            const Servers::BackendServer server(store, {.host = address});
            while (true) pause();
        }
        _start = start[1];
    }
    ~ServerProcess() { Kill(); }

    void Start() const { EXPECT_EQ(write(_start, "!", 1), 1); }
    /// Kills the process without any warning.
    void Kill() {
        if (_process > 0) {
            kill(_process, SIGKILL);
            waitpid(_process, nullptr, 0);
        }
        _process = 0;
    }

  private:
    pid_t _process = 0;
    int _start = 0;
};

/// Enters a session, and keeps trying until the server has started.
void EnterSession(const std::function<Engine::Task<>()>& enter) {
    EXPECT_TRUE(Eventually([&] {
        try {
            enter().Wait();
            return true;
        } catch (const Vornhelm::RpcSupport::RpcConnectionException&) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            return false;
        }
    }));
}

}  // namespace

TEST(KilledServerTest, LosesNothingThatItHasConfirmed) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const std::string address = OwnAddress();
    ServerProcess first(folder / "players.sqlite", address), second(folder / "players.sqlite", address);

    first.Start();
    BrannicClient::SetCachePath(folder);
    BrannicClient::Init("game", "1.0", BrannicPlatform::Unknown);
    const auto client = BrannicClient::Instance();
    client->SetPrimaryHost(address);
    client->SetFallbackHost(address);
    const auto credential = std::make_shared<TokenCredential>("token\npassword");
    EnterSession([&] { return client->AuthenticateAsync(credential); });

    const auto files = StorageService::Instance();
    const auto stats = StatsService::Instance();
    std::atomic<int> filed = 0, counted = 0;
    std::thread writer([&] {
        try {
            while (true) {
                files->WriteFileAsync("count", Engine::Bytes(size_t(filed) + 1)).Wait();
                ++filed;
                stats->Store()->IncrementStat("experience");
                stats->StoreStatsAsync().Wait();
                ++counted;
            }
        } catch (const Vornhelm::RpcSupport::RpcConnectionException&) {
        }
    });
    EXPECT_TRUE(Eventually([&] { return counted >= 10; }));
    first.Kill();
    writer.join();

    second.Start();
    EnterSession([&] { return client->ConnectAsync(); });
    EXPECT_GE(int(files->GetCachedFile("count")->size()), filed);
    const auto stored = PlayerStatsRemoteService(client->Connection()).GetStats();
    for (const Protobuf::Stat& stat : stored->stats()) {
        if (stat.name() == "experience") EXPECT_GE(stat.intvalue(), counted);
    }
    BrannicClient::Shutdown();
    std::filesystem::remove_all(folder);
}
