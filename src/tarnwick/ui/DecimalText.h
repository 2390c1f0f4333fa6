#pragma once

#include <string>
#include <string_view>

#include "engine/runtime/Text.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

/// A number with a fraction, "0.5", as the player's language writes it: "0,5".
inline std::string DecimalText(std::string_view number) {
    return Engine::Replace(number, ".", LocalizationTerms::Language::Point().value_or("."));
}

}  // namespace Vornhelm::Tarnwick
