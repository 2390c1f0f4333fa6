#pragma once

#include <algorithm>

#include "engine/data/Json.h"
#include "protocol/players/AcrobatUtillity.h"

namespace Vornhelm::Tarnwick {

/// Scrambles the messages between the game and its service, differently in each direction. This only keeps
/// them from being read at a glance; what protects them is the connection's encryption.
///
/// Both sides need the same key: the account's token and the first five digits of the Unix time, which change
/// about every 28 hours.
class Fudge {
  public:
    /// How far the clocks of the game and its service may differ, in seconds. The service answers with the
    /// key that the game used last, unless that key expired longer ago than this.
    static constexpr std::int64_t ClockSkew = 300;

    Fudge(std::string_view token, std::int64_t seconds)
        : _key(Engine::ToUtf16(std::string(token) + std::to_string(seconds).substr(0, 5))) {}

    // ---- The game's side.

    std::string Encode(const Engine::Json& message) const {
        std::u16string text;
        for (const char byte : message.Write()) text += ByteToText(std::uint8_t(byte));
        text = Mix(std::move(text));
        std::ranges::reverse(text);
        return Engine::ToUtf8(SwapHalves(text));
    }
    /// Returns null if the result is not a JSON map, usually because the key is wrong. Throws if the text is
    /// not a scrambled message at all.
    Engine::Json Get(std::string_view received) const {
        std::string text;
        std::ranges::copy_if(received, std::back_inserter(text), IsNotControl);
        const auto bytes = Engine::FromBase64(SwapHalves(text));
        if (!bytes || !Engine::IsUtf8(Engine::AsText(*bytes))) {
            throw Engine::ArgumentError("a message from the service cannot be unscrambled");
        }
        std::u16string letters = Engine::ToUtf16(Engine::AsText(*bytes));
        std::ranges::reverse(letters);
        return ParseMap(Engine::ToUtf8(Mix(std::move(letters))));
    }

    // ---- The service's side.

    std::string EncodeForGame(const Engine::Json& message) const {
        // ASCII only: reversing the text would break characters that have two halves in UTF-16.
        std::u16string text = Mix(Engine::ToUtf16(message.WriteAscii()));
        std::ranges::reverse(text);
        return SwapHalves(Engine::ToBase64(Engine::AsBytes(Engine::ToUtf8(text))));
    }
    /// Returns null if the result is not a JSON map: the key is wrong, or the text is not a message.
    Engine::Json GetFromGame(std::string_view received) const {
        std::u16string digits = Engine::ToUtf16(received);
        const size_t half = digits.size() / 2;
        digits = digits.substr(half) + digits.substr(0, half);
        std::ranges::reverse(digits);
        digits = Mix(std::move(digits));
        std::string text;
        for (size_t i = 0; i + 3 <= digits.size(); i += 3) {
            int byte = 0;
            for (const char16_t digit : digits.substr(i, 3)) {
                if (digit < u'0' || digit > u'9') return nullptr;
                byte = byte * 10 + (digit - u'0');
            }
            if (byte > 255) return nullptr;
            text += char(byte);
        }
        return digits.size() % 3 == 0 ? ParseMap(text) : nullptr;
    }

    static bool IsNotControl(char letter) { return std::uint8_t(letter) >= 0x20 && letter != 0x7F; }
    /// Writes a byte as three digits.
    static std::u16string ByteToText(std::uint8_t byte) {
        return {char16_t(u'0' + byte / 100), char16_t(u'0' + byte / 10 % 10), char16_t(u'0' + byte % 10)};
    }

  private:
    /// Applying this twice restores the text.
    std::u16string Mix(std::u16string text) const {
        for (size_t i = 0; i < text.size(); ++i) text[i] ^= _key[i % _key.size()];
        return text;
    }
    template <class Text>
    static Text SwapHalves(const Text& text) {
        const auto halves = AcrobatUtillity::SplitEven(text, 2);
        return halves[1] + halves[0];
    }
    static Engine::Json ParseMap(std::string_view text) {
        try {
            Engine::Json message = Engine::Json::Parse(text);
            return message.IsMap() ? message : nullptr;
        } catch (const Engine::JsonError&) {
            return nullptr;
        }
    }

    std::u16string _key;
};

}  // namespace Vornhelm::Tarnwick
