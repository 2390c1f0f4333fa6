#pragma once

#include <string>
#include <string_view>

namespace Vornhelm::Tarnwick {

class ChatTextFilter {
  public:
    /// Takes out everything between < and >, and both of them wherever they stand.
    static std::string StripTags(std::string_view text) {
        std::string kept;
        bool isInTag = false;
        for (const char c : text) {
            if (c == '<' || c == '>') {
                isInTag = c == '<';
            } else if (!isInTag) {
                kept += c;
            }
        }
        return kept;
    }
};

}  // namespace Vornhelm::Tarnwick
