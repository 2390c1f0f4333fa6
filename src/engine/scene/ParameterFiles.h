#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Asset.h"
#include "engine/scene/TextFile.h"

namespace Engine {

/// Reads parameter assets from the YAML files under assets/. A file contains one asset or a whole folder of
/// them; either way, each asset has its own path. See docs/scene-files.md for the format.
class ParameterFiles {
  public:
    /// Returns null if the path names no parameters, or none of this type.
    std::shared_ptr<Asset> Read(const std::string& path, const Type& type);
    /// Returns the names that the file lists under `assets`; empty if there are none.
    std::vector<std::string> NamesIn(const std::string& path);
    /// If the asset's folder is declared `like` another one, returns the corresponding path there.
    std::optional<std::string> FallbackPath(const std::string& path, int depth = 0);
    /// Drops all parsed files. They are kept after reading because one file may contain many assets.
    void Forget() { _files.clear(); }

  private:
    struct Source {
        TextFile* file;
        const TextValue* own;
        const TextValue* shared;  // the file's values for all of its assets, or null

        const TextValue* Find(std::string_view name) const;
    };

    TextFile* Open(const std::string& path);
    std::optional<Source> Find(const std::string& path);
    std::optional<Source> FindHere(const std::string& path);
    const Type* TypeOf(const Source& source, int depth = 0);
    void Apply(const Source& source, const Type& type, void* object, const std::string& name, int depth = 0);

    std::map<std::string, std::unique_ptr<TextFile>> _files;  // null if the file has no parameters
};

}  // namespace Engine
