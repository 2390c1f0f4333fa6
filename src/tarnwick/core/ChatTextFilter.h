#pragma once

#include <string>
#include <string_view>

namespace Vornhelm::Tarnwick {

class ChatTextFilter {
  public:
    /// Removes tags, each from its < to the next > or the end of the text, and every other >. A tag begins
    /// with a letter or a slash: "<3" is text.
    static std::string StripTags(std::string_view text) {
        std::string kept;
        bool isInTag = false;
        for (size_t i = 0; i < text.size(); ++i) {
            if (text[i] == '>') {
                isInTag = false;
            } else if (text[i] == '<' && BeginsTag(text.substr(i + 1))) {
                isInTag = true;
            } else if (!isInTag) {
                kept += text[i];
            }
        }
        return kept;
    }

  private:
    static bool BeginsTag(std::string_view text) {
        if (text.empty()) return false;
        const char c = text.front();
        return c == '/' || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
    }
};

}  // namespace Vornhelm::Tarnwick
