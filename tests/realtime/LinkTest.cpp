#include "realtime/client/Link.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <thread>

#include "engine/runtime/RealTimeWork.h"
#include "realtime/Server.h"
#include "realtime/Times.h"

namespace Realtime {
namespace {

/// Waits for an event of this kind.
bool Await(Link& link, LinkEvent::Kind kind) {
    const std::uint64_t end = link.Now() + 30'000;
    LinkEvent event;
    while (link.Now() < end) {
        if (link.Poll(event)) {
            if (event.kind == kind) return true;
        } else {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    return false;
}

TEST(LinkTest, AConnectionIsRealTimeWorkUntilItCloses) {
    const Server server({.port = 0});
    const auto link = MakeNetworkLink();
    EXPECT_FALSE(Engine::RealTimeWork::Exists());
    link->Open("127.0.0.1", server.Port());
    EXPECT_TRUE(Engine::RealTimeWork::Exists());
    ASSERT_TRUE(Await(*link, LinkEvent::Kind::Opened));
    EXPECT_TRUE(Engine::RealTimeWork::Exists());
    link->Close();
    ASSERT_TRUE(Await(*link, LinkEvent::Kind::Closed));
    EXPECT_FALSE(Engine::RealTimeWork::Exists());
}

TEST(LinkTest, AfterALongSleepTheConnectionIsKnownToBeLost) {
    const Server server({.port = 0});
    const auto link = MakeNetworkLink();
    link->Open("127.0.0.1", server.Port());
    ASSERT_TRUE(Await(*link, LinkEvent::Kind::Opened));
    const std::string process = std::to_string(getpid()), seconds = std::to_string(SilenceLimit / 1000 + 1);
    const std::string nap = "kill -STOP " + process + "; sleep " + seconds + "; kill -CONT " + process;
    ASSERT_EQ(std::system(("(" + nap + ") &").c_str()), 0);
    EXPECT_TRUE(Await(*link, LinkEvent::Kind::Closed));
}

TEST(LinkTest, ReachesAServiceOnThisMachineByName) {
    const Server server({.address = "0.0.0.0", .port = 0});
    const auto link = MakeNetworkLink();
    link->Open("0x7f000101", server.Port());  // 127.0.1.1, to which Debian resolves the machine's own name
    EXPECT_TRUE(Await(*link, LinkEvent::Kind::Opened));
}

}  // namespace
}  // namespace Realtime
