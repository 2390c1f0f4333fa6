#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include <fstream>
#include <thread>

#include "engine/data/Files.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/TcpSocket.h"
#include "engine/runtime/Text.h"
#include "engine/system/Application.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/DateTime.h"
#include "engine/system/Device.h"
#include "engine/system/EchoRequest.h"
#include "engine/system/Process.h"

namespace Engine {
namespace {

using namespace std::chrono_literals;
namespace fs = std::filesystem;

template <class Condition>
bool Eventually(Condition condition) {
    const auto end = std::chrono::steady_clock::now() + 30s;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(1ms);
    }
    return true;
}

class FolderTest : public testing::Test {
  protected:
    FolderTest() { fs::create_directories(folder); }
    ~FolderTest() override { fs::remove_all(folder); }
    const fs::path folder = fs::temp_directory_path() / NewGuid();
};

TEST(DateTimeTest, ConvertsTimesToTheTimeZone) {
    constexpr std::int64_t moment = 1'709'251'199'999;  // 2024-02-29 23:59:59.999 UTC
    EXPECT_EQ(DateTime::Utc(moment), (DateTime{2024, 2, 29, 23, 59, 59, 999}));
    DateTime::SetTimeZone(90);
    EXPECT_EQ(DateTime::Local(moment), (DateTime{2024, 3, 1, 1, 29, 59, 999}));
    EXPECT_EQ(DateTime::Local(moment).Yesterday(), (DateTime{2024, 2, 29}));
    EXPECT_EQ(DateTime::Local(moment).DayOfYear(), 61);
    EXPECT_EQ(DateTime::Utc(-1), (DateTime{1969, 12, 31, 23, 59, 59, 999}));
    EXPECT_THROW(DateTime::Local(253'402'300'800'000), OutOfRangeError);  // the year 10000
}

TEST_F(FolderTest, TheDeviceKeepsItsId) {
    const auto idIn = [](const fs::path& dataFolder) {
        Device device;
        device.dataFolder = dataFolder;
        device.DetectMemoryAndId();
        EXPECT_GT(device.memory, 100);
        return device.id;
    };
    EXPECT_EQ(idIn(folder).size(), 36u);
    EXPECT_EQ(idIn(folder), idIn(folder));
    EXPECT_NE(idIn(folder), idIn(folder / "other"));
}

TEST_F(FolderTest, CredentialsAreStoredButNotInPlainText) {
    const CredentialStore store(folder);
    EXPECT_EQ(store.Read("token"), std::nullopt);
    store.Write("token", " me and only me ");
    store.Write("password", "correct horse");
    store.Write("password", "battery staple");

    const CredentialStore later(folder);
    EXPECT_EQ(later.Read("token"), " me and only me ");
    EXPECT_EQ(later.Read("password"), "battery staple");
    EXPECT_EQ(CredentialStore(folder / "other").Read("token"), std::nullopt);

    int files = 0;
    for (const auto& entry : fs::directory_iterator(folder)) {
        const Bytes content = *ReadFile(entry.path());
        EXPECT_EQ(AsText(content).find("me and"), std::string::npos) << entry.path();
        EXPECT_EQ(AsText(content).find("staple"), std::string::npos) << entry.path();
        EXPECT_EQ(fs::status(entry.path()).permissions(), fs::perms::owner_read | fs::perms::owner_write);
        files++;
    }
    EXPECT_EQ(files, 2);
}

TEST_F(FolderTest, DamagedCredentialsAreReportedAndCanBeReplaced) {
    const CredentialStore store(folder);
    store.Write("token", "me");
    fs::resize_file(folder / "account", fs::file_size(folder / "account") - 1);
    EXPECT_EQ(store.Read("token"), std::nullopt);
    EXPECT_EQ(Journal::TakeErrors().size(), 1u);
    store.Write("token", "me again");
    EXPECT_EQ(store.Read("token"), "me again");
}

TEST_F(FolderTest, AProcessReportsHowItEnded) {
    Process process({"sleep", "20"});
    process.Terminate();
    EXPECT_TRUE(Eventually([&] { return process.HasExited(); }));
    EXPECT_EQ(process.ExitCode(), 128 + 15);

    std::atomic<int> code = -1;
    Process slow({"sh", "-c", "until [ -e \"$0\" ]; do sleep 0.01; done; exit 7", folder / "end"});
    slow.Exited().Add([&] { code = slow.ExitCode(); });
    EXPECT_THROW(slow.ExitCode(), InvalidOperationError);
    WriteFile(folder / "end", "");
    EXPECT_TRUE(Eventually([&] { return code == 7; }));

    EXPECT_THROW(Process({"no-such-program"}), InvalidOperationError);
}

TEST(ApplicationTest, OpensOnlyWebAddresses) {
    Application::OpenAddress("https://example.org/?a=1&b=$(c)");
    for (const char* address : {"file:///etc/passwd", "javascript:1", "-x", "", "http://a b", "httpx://a"}) {
        EXPECT_THROW(Application::OpenAddress(address), ArgumentError) << address;
    }
    EXPECT_EQ(Application::OpenedAddresses(), std::vector<std::string>{"https://example.org/?a=1&b=$(c)"});
}

/// A datagram socket on a free local port.
class DatagramPeer {
  public:
    DatagramPeer() : _handle(socket(AF_INET, SOCK_DGRAM, 0)) {
        _address.sin_family = AF_INET;
        _address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        bind(_handle, reinterpret_cast<sockaddr*>(&_address), sizeof _address);
        socklen_t size = sizeof _address;
        getsockname(_handle, reinterpret_cast<sockaddr*>(&_address), &size);
    }
    ~DatagramPeer() { close(_handle); }
    int Port() const { return ntohs(_address.sin_port); }

    /// Sends one datagram back, after an unrelated one.
    void Echo() {
        char text[64];
        sockaddr_in from{};
        socklen_t size = sizeof from;
        const ssize_t count =
            recvfrom(_handle, text, sizeof text, 0, reinterpret_cast<sockaddr*>(&from), &size);
        EXPECT_LE(count, 32);
        sendto(_handle, "other", 5, 0, reinterpret_cast<sockaddr*>(&from), size);
        std::this_thread::sleep_for(20ms);
        sendto(_handle, text, size_t(count), 0, reinterpret_cast<sockaddr*>(&from), size);
    }

  private:
    int _handle;
    sockaddr_in _address{};
};

// The game connects to services on this machine without encryption.
TEST(TcpSocketTest, OnlyLoopbackAddressesAreThisMachine) {
    for (const auto* host : {"127.0.0.1", "127.1.2.3", "localhost", "::1"}) {
        EXPECT_TRUE(IsThisMachine(host)) << host;
    }
    for (const auto* host : {"127.example.org", "127.0.0.1.example.org", "10.127.0.1", ""}) {
        EXPECT_FALSE(IsThisMachine(host)) << host;
    }
}

TEST(EchoRequestTest, MeasuresTheRoundTripTime) {
    int time = -1;
    // A request waits at most 2 s; on a busy machine, the answer may take longer.
    for (int i = 0; i < 10 && (time < 0 || time >= 2000); i++) {
        DatagramPeer peer;
        const EchoRequest request("127.0.0.1", peer.Port());
        EXPECT_LT(request.Milliseconds(), 0) << "it has a result before any answer";
        peer.Echo();
        ASSERT_TRUE(Eventually([&] { return request.IsDone(); }));
        time = request.Milliseconds();
    }
    EXPECT_GE(time, 20);
    EXPECT_LT(time, 2000);
}

TEST(EchoRequestTest, TheTimeIsNegativeWithoutAnAnswer) {
    const EchoRequest unknown("no such host", 1);
    const int freePort = DatagramPeer().Port();
    const EchoRequest refused("127.0.0.1", freePort);
    DatagramPeer silent;
    const EchoRequest unanswered("127.0.0.1", silent.Port());
    EXPECT_TRUE(Eventually([&] { return unknown.IsDone() && refused.IsDone() && unanswered.IsDone(); }));
    EXPECT_LT(unknown.Milliseconds(), 0);
    EXPECT_LT(refused.Milliseconds(), 0);
    EXPECT_LT(unanswered.Milliseconds(), 0);
}

}  // namespace
}  // namespace Engine
