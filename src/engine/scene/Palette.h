#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Asset.h"

namespace Engine {

/// The named colours in assets/Palette.yaml. Scenes and parameters refer to them by name, so that a team or a
/// warning has the same colour everywhere.
class Palette : public Asset {
    REFLECTED(Palette, Asset)

  public:
    /// Returns nullopt if there is no such colour, or no palette.
    static std::optional<Color> Find(std::string_view name);

    struct Entry {
        RECORD(Entry)
        std::string name;
        Color color;
    };

  private:
    std::vector<Entry> _colors;
};

}  // namespace Engine
