#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Asset.h"

namespace Engine {

/// Assets that are part of others, such as the meshes of a model. Their paths continue that of the file:
/// "Weapons/M4/M4_Mesh/Lod0/Magazine1". Everything that uses a part, including the whole, shares one object.
class AssetParts {
  public:
    /// `path` is the file's path, `part` the rest of the path inside it. Returns null if there is no such
    /// part of that type. Runs on the main thread, so it may load the containing asset.
    using Reader = std::shared_ptr<Asset> (*)(const std::string& path, const std::string& part,
                                              const Type& type);
    /// `ending` includes the dot.
    static void AddReader(const std::string& ending, Reader reader);

    /// Returns null if no file along the path contains such a part.
    static std::shared_ptr<Asset> Read(const std::string& path, const Type& type);

    /// A way to split a path into a file and a part inside it. PossibleSplits lists the longest file path
    /// first.
    struct PathSplit {
        std::string whole, part;
    };
    static std::vector<PathSplit> PossibleSplits(const std::string& path);
};

}  // namespace Engine
