#include "tarnwick/player/DoubtVote.h"

#include <gtest/gtest.h>

#include <cctype>
#include <string>

using Vornhelm::Tarnwick::Player::DoubtVote;

/// The others, each as the letter of his network, a capital one if he doubts.
static bool IsCarried(const std::string& others) {
    DoubtVote vote;
    for (const char other : others) vote.Add(std::tolower(other), std::isupper(other) != 0);
    return vote.IsCarried();
}

TEST(DoubtVote, NeitherOneMachineNorHalfOfAllPlayersDecide) {
    for (const char* const others : {"AB", "ABC", "ABCd", "AAAa", "AAAAB", "AAaBCd"}) {
        EXPECT_TRUE(IsCarried(others)) << others;
    }
    for (const char* const others : {"A", "ABc", "ABcd", "AAa", "AAaa", "AAb", "AAAAb", "AAAAAbcde"}) {
        EXPECT_FALSE(IsCarried(others)) << others;
    }
}
