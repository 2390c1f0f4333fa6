#include <gtest/gtest.h>

#include <filesystem>

#include "engine/runtime/Guid.h"
#include "engine/system/Device.h"

namespace {

/// What tests keep, they keep in a folder that goes with them.
class DataFolder : public testing::Environment {
  public:
    void SetUp() override { Engine::Device::Current().dataFolder = folder; }
    void TearDown() override { std::filesystem::remove_all(folder); }

  private:
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / Engine::NewGuid();
};

[[maybe_unused]] const auto* const environment = testing::AddGlobalTestEnvironment(new DataFolder);

}  // namespace
