#pragma once

#include <array>
#include <charconv>
#include <string>

#include "tarnwick/ui/DecimalText.h"

namespace Vornhelm::Tarnwick::Main::Profile {

/// Formats the profile's numbers.
struct StatisticsText {
    /// For percentages, and for less than 100 hours: "34.5".
    static std::string OneDecimal(double value) { return Write(value, 1); }
    /// For 100 hours or more: "120".
    static std::string WholeNumber(double value) { return Write(value, 0); }
    /// "1.25"
    static std::string TwoDecimals(double value) { return Write(value, 2); }

  private:
    static std::string Write(double value, int decimals) {
        std::array<char, 64> text;
        const auto [end, error] =
            std::to_chars(text.data(), text.data() + text.size(), value, std::chars_format::fixed, decimals);
        return DecimalText(std::string(text.data(), end));
    }
};

}  // namespace Vornhelm::Tarnwick::Main::Profile
