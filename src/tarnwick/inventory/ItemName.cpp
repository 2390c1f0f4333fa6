#include "tarnwick/inventory/ItemName.h"

#include <algorithm>
#include <cctype>
#include <vector>

#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick::Main::Inventory {
namespace {

/// "MedalVeteran2018Bronze" is Medal, Veteran, 2018, Bronze; "AKR12Cyber" is AKR12, Cyber.
std::vector<std::string> WordsOf(const std::string& text) {
    const auto is = [&](int (*kind)(int), size_t place) { return place < text.size() && kind(text[place]); };
    std::vector<std::string> words;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool followsWord = i > 0 && is(std::islower, i - 1);
        const bool startsWord = is(std::isupper, i) && is(std::islower, i + 1);
        if (i == 0 || startsWord || (followsWord && !is(std::islower, i))) words.emplace_back();
        words.back() += text[i];
    }
    return words;
}

}  // namespace

std::string ItemName(InventoryItemId id) {
    const auto known = Engine::EnumValues<InventoryItemId>();
    if (id == InventoryItemId::None || !std::ranges::count(known, id)) return {};
    std::vector<std::string> words = WordsOf(Engine::ToText(id));
    const bool isCaseOrBox = int(id) >= 300 && int(id) < 500;
    if (isCaseOrBox) std::ranges::reverse(words);  // what it is comes first
    const std::string kind = words.front();
    words.erase(words.begin());
    return kind + " | " + Engine::Join(words, " ");
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
