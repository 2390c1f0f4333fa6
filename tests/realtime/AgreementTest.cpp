#include <gtest/gtest.h>

#include "Bot.h"

using namespace Realtime;
using namespace Realtime::Testing;

namespace {

/// Three players over a bad network: one joins late, one loses the connection for 10 s, and the master
/// leaves. A minute of play takes a moment here, so many different games can be played.
class Agreement : public testing::TestWithParam<unsigned> {};

TEST_P(Agreement, AllPlayersEndUpWithTheSameState) {
    Simulation simulation({.delay = 100, .jitter = 30, .loss = 0.05}, GetParam());
    std::vector<Simulation::Line*> lines;
    std::vector<std::unique_ptr<Bot>> bots;
    for (unsigned i = 0; i < 3; ++i) {
        auto line = std::make_unique<Simulation::Line>(simulation);
        lines.push_back(line.get());
        bots.push_back(std::make_unique<Bot>(std::move(line), std::to_string(i), GetParam() * 3 + i));
    }
    size_t playing = 2;
    const auto play = [&](int ms, bool isActive = true) {
        simulation.Run(ms, [&] {
            for (size_t i = 0; i < playing; ++i) {
                bots[i]->Update();
                if (isActive) bots[i]->Act();
            }
        });
    };
    play(10000);
    playing = 3;
    play(5000);
    const size_t stumbling = GetParam() % 3;
    lines[stumbling]->Unplug();
    play(10000);
    lines[stumbling]->Plug();
    play(10000);
    const auto master =
        std::ranges::find_if(bots, [](const auto& bot) { return bot->player.client.IsMaster(); });
    ASSERT_NE(master, bots.end());
    (*master)->StartAgain();
    play(15000);
    play(5000, false);

    ASSERT_TRUE(std::ranges::all_of(bots, [](const auto& bot) { return bot->player.client.InRoom(); }));
    for (size_t i = 0; i < 3; ++i) {
        const std::string differences = Differences(bots[i]->MakeReport(), bots[(i + 1) % 3]->MakeReport());
        EXPECT_TRUE(differences.empty()) << differences;
    }
    EXPECT_GT(bots[0]->MakeReport().calls.size(), 5u) << "too little has happened";
}

INSTANTIATE_TEST_SUITE_P(Games, Agreement, testing::Range(0u, 12u));

}  // namespace
