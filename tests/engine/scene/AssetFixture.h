#pragma once

#include <cstdlib>
#include <filesystem>

#include "engine/data/Files.h"
#include "engine/scene/Assets.h"
#include "engine/scene/Templates.h"
#include "engine/scene/WorldFixture.h"

namespace Engine {

/// A world whose assets are the files that the test writes.
class AssetTest : public WorldTest {
  protected:
    AssetTest() {
        std::string pattern = (std::filesystem::temp_directory_path() / "assets-XXXXXX").string();
        folder = mkdtemp(pattern.data());
        Assets::SetFolder(folder);
        world.SetSceneReader(ReadSceneFile);
    }
    ~AssetTest() override { std::filesystem::remove_all(folder); }

    /// `path` is relative to the folder and includes the extension.
    void Write(const std::string& path, std::string_view text) { WriteFile(folder + "/" + path, text); }

    /// Returns the message of the error that loading throws, without the folder's name.
    template <class Call>
    std::string ErrorMessageOf(Call&& call) {
        try {
            call();
        } catch (const AssetError& error) {
            return Replace(error.Message(), folder + "/", "");
        }
        return "none";
    }

    std::string folder;
};

}  // namespace Engine
