#pragma once

#include <string>
#include <vector>

#include "engine/data/Gzip.h"
#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick {

/// Text operations for the service's messages.
struct AcrobatUtillity {
    /// Splits a text into consecutive parts of the same length. Any remainder goes to the first parts, one
    /// character each: "abcde" in two is "abc" and "de".
    template <class Text>
    static std::vector<Text> SplitEven(const Text& text, size_t count) {
        std::vector<Text> parts;
        for (size_t i = 0, start = 0; i < count; ++i) {
            const size_t length = text.size() / count + (i < text.size() % count ? 1 : 0);
            parts.push_back(text.substr(start, length));
            start += length;
        }
        return parts;
    }

    /// Compresses bytes to a text.
    static std::string Pack(Engine::ByteView bytes) { return Engine::ToBase64(Engine::Gzip(bytes)); }
    static std::string Unpack(std::string_view text) {
        const auto packed = Engine::FromBase64(text);
        if (!packed) throw Engine::ArgumentError("a packed text is not Base64");
        return std::string(Engine::AsText(Engine::Gunzip(*packed)));
    }
};

}  // namespace Vornhelm::Tarnwick
