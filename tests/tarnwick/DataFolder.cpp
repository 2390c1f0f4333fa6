#include <gtest/gtest.h>

#include <filesystem>

#include "engine/math/Random.h"
#include "engine/runtime/Guid.h"
#include "engine/system/CredentialStore.h"
#include "engine/system/Device.h"
#include "tarnwick/RemoveFolder.h"

namespace {

/// Gives the tests a data folder that is deleted after them, keeps them away from the passwords of the user
/// who runs them, and makes the game's random numbers on the main thread the same in every run.
class DataFolder : public testing::Environment {
  public:
    void SetUp() override {
        Engine::Device& device = Engine::Device::Current();
        device.dataFolder = device.cacheFolder = folder;
        Engine::CredentialStore::SetDesktop(nullptr);
        Engine::Random::Shared() = Engine::Random(1);
    }
    void TearDown() override { Vornhelm::Tarnwick::RemoveFolder(folder); }

  private:
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
};

[[maybe_unused]] const auto* const environment = testing::AddGlobalTestEnvironment(new DataFolder);

}  // namespace
