#pragma once

#include "engine/drawing/TextLayout.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// A text in a colour, for labels with markup. The text itself, which may be another player's, has none.
inline std::string ColoredText(std::string_view text, const Color& color) {
    return Format("<color={0}>{1}</color>", color, Engine::LiteralText(std::string(text)));
}

}  // namespace Vornhelm::Tarnwick
