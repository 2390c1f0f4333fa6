#pragma once

#include "engine/drawing/TextLayout.h"
#include "tarnwick/core/ChatTextFilter.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Returns the text in a colour, for labels with markup. Markup in the text itself, which may come from
/// another player, is removed.
inline std::string Colorize(std::string_view text, const Color& color) {
    return Format("<color={0}>{1}</color>", color, Engine::LiteralText(ChatTextFilter::StripTags(text)));
}

}  // namespace Vornhelm::Tarnwick
