#include "engine/scene/Palette.h"

#include "engine/scene/Assets.h"

namespace Engine {

FIELDS(Palette::Entry, name, color)
FIELDS(Palette, _colors)

std::optional<Color> Palette::Find(std::string_view name) {
    const AssetRef<Palette> palette = Assets::Load<Palette>("Palette");
    if (!palette) return std::nullopt;
    for (const Entry& entry : palette->_colors) {
        if (entry.name == name) return entry.color;
    }
    return std::nullopt;
}

}  // namespace Engine
