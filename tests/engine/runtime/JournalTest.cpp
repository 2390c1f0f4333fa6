#include "engine/runtime/Journal.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(JournalTest, AnErrorInEveryFrameDoesNotFillTheMemory) {
    Journal::SetEnabled(false);
    for (int frame = 0; frame < 5000; frame++) Journal::Error(frame == 0 ? "the first" : "another");
    Journal::SetEnabled(true);
    const auto errors = Journal::TakeErrors();
    EXPECT_LT(errors.size(), 5000u);
    EXPECT_EQ(errors.at(0), "the first");
}
