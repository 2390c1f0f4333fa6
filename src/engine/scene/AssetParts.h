#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Asset.h"

namespace Engine {

/// Assets that stand inside of others, as meshes do in a model. Their paths go on behind that of the file:
/// "Weapons/M4/M4_Mesh/Lod0/Magazine1". A part is the same object for all who name it, and for the whole.
class AssetParts {
  public:
    /// `path` is that of the file, `part` the way on from there. Null when there is none of that type. Runs
    /// on the main thread, so it may load the whole.
    using Reader = std::shared_ptr<Asset> (*)(const std::string& path, const std::string& part,
                                              const Type& type);
    /// `ending` with its dot.
    static void AddReader(const std::string& ending, Reader reader);

    /// Empty when no file on the way holds such a part.
    static std::shared_ptr<Asset> Read(const std::string& path, const Type& type);

    /// Where a path may be divided into that of a whole and the way on from there, the longest whole first.
    struct Place {
        std::string whole, part;
    };
    static std::vector<Place> PlacesOf(const std::string& path);
};

}  // namespace Engine
