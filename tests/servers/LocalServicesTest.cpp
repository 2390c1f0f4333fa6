#include "servers/LocalServices.h"

#include <gtest/gtest.h>

#include "engine/runtime/Guid.h"
#include "tarnwick/OwnAddress.h"

namespace Servers {

// Services that are started later may be a newer version, and would upgrade the store while the first ones
// use it.
TEST(LocalServices, LeaveTheStoreAloneIfOthersAreRunning) {
    const auto folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
    const LocalServices services(
        {.address = OwnAddress(), .store = folder / "first", .assets = "assets/Services"});
    EXPECT_THROW(
        LocalServices({.address = OwnAddress(), .store = folder / "second", .assets = "assets/Services"}),
        Engine::Error);
    EXPECT_TRUE(std::filesystem::exists(folder / "first"));
    EXPECT_FALSE(std::filesystem::exists(folder / "second"));
    std::filesystem::remove_all(folder);
}

}  // namespace Servers
