#pragma once

#include <algorithm>
#include <string>

#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick {

/// Whether the character is invisible or looks like a plain space. Such characters could make a stranger's
/// name look exactly like a friend's, and a name of nothing else would look empty.
inline bool IsInvisible(char32_t letter) {
    constexpr std::pair<char32_t, char32_t> ranges[] = {
        {0xA0, 0xA0},     {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},     {0x115F, 0x1160},
        {0x1680, 0x1680}, {0x17B4, 0x17B5}, {0x180B, 0x180F}, {0x2000, 0x200F},   {0x2028, 0x202F},
        {0x205F, 0x206F}, {0x2800, 0x2800}, {0x3000, 0x3000}, {0x3164, 0x3164},   {0xFE00, 0xFE0F},
        {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0}, {0xFFF0, 0xFFFB}, {0x1D173, 0x1D17A}, {0xE0000, 0xE0FFF},
    };
    return std::ranges::any_of(
        ranges, [&](const auto& range) { return range.first <= letter && letter <= range.second; });
}

/// Cleans up a name that a player has typed, as their own or to search for it. Phone keyboards leave a space
/// after each word, Japanese ones write a wide space, and emoji and Persian words contain invisible
/// characters.
inline std::string NameIn(std::string_view text) {
    std::string name;
    while (!text.empty()) {
        const char32_t letter = Engine::TakeCharacter(text);
        if (letter == 0x3000) name += ' ';
        if (!IsInvisible(letter)) Engine::AppendCharacter(name, letter);
    }
    return std::string(Engine::Trim(name));
}

}  // namespace Vornhelm::Tarnwick
