#pragma once

#include <string>
#include <string_view>

#include "engine/runtime/Text.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

/// Returns a number such as "0.5" as the current language writes it: "0,5" in Spanish.
inline std::string DecimalText(std::string_view number) {
    return Engine::Replace(number, ".", LocalizationTerms::Language::Point().value_or("."));
}

}  // namespace Vornhelm::Tarnwick
