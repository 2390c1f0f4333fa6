#pragma once

#include <string>
#include <string_view>

#include "engine/runtime/Text.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

/// Returns a number such as "0.5" as it is written in the player's language: "0,5".
inline std::string DecimalText(std::string_view number) {
    return Engine::Replace(number, ".", LocalizationTerms::Language::Point().value_or("."));
}

}  // namespace Vornhelm::Tarnwick
