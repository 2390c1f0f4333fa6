#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Asset.h"
#include "engine/scene/TextFile.h"

namespace Engine {

/// Reads parameter assets from the YAML files below assets/. One file holds one asset, or a whole folder of
/// them; either way an asset has a path of its own. docs/scene-files.md says how they are written.
class ParameterFiles {
  public:
    /// Null when the path names no parameters, or none of this type.
    std::shared_ptr<Asset> Read(const std::string& path, const Type& type);
    /// The names of the assets in a file that stands for a folder; empty for all other files.
    std::vector<std::string> NamesIn(const std::string& path);
    /// Where something may be that its own folder lacks: the folder's file says what it is `like`.
    std::optional<std::string> Elsewhere(const std::string& path, int depth = 0);
    /// Files are kept after reading, as one may serve many assets.
    void Forget() { _files.clear(); }

  private:
    struct Place {
        TextFile* file;
        const TextValue* own;
        const TextValue* shared;  // what the file says for all of its assets, or null

        const TextValue* Find(std::string_view name) const;
    };

    TextFile* Open(const std::string& path);
    std::optional<Place> Find(const std::string& path);
    std::optional<Place> FindHere(const std::string& path);
    const Type* TypeOf(const Place& place, int depth = 0);
    void Apply(const Place& place, const Type& type, void* object, const std::string& name, int depth = 0);

    std::map<std::string, std::unique_ptr<TextFile>> _files;  // null: the file holds no parameters
};

}  // namespace Engine
