#include "tarnwick/inventory/ItemName.h"

#include <algorithm>
#include <regex>
#include <vector>

#include "engine/runtime/Text.h"
#include "engine/text/Localization.h"
#include "tarnwick/inventory/InventoryExtension.h"

namespace Vornhelm::Tarnwick::Main::Inventory {
namespace {

/// Splits "AKR12Cyber" into AKR12, Cyber, and "MedalVeteran2018Bronze" into Medal, Veteran2018, Bronze.
std::vector<std::string> WordsOf(const std::string& name) {
    static const std::regex& word = *new std::regex("[A-Z]+[0-9]*(?![a-z])|[A-Z][a-z]+[0-9]*");
    return {std::sregex_token_iterator(name.begin(), name.end(), word), {}};
}

}  // namespace

std::string ItemName(InventoryItemId id) {
    const auto known = Engine::EnumValues<InventoryItemId>();
    if (id == InventoryItemId::None || !std::ranges::count(known, id)) {
        return Engine::Localization::Find("Items.Unknown").value_or("Unknown item");
    }
    std::vector<std::string> words = WordsOf(Engine::ToText(id));
    const bool isCaseOrBox = InventoryExtension::IsCase(id) || InventoryExtension::IsBox(id);
    if (isCaseOrBox) std::ranges::reverse(words);  // the kind comes first
    // Skins and guns have proper names; the word for a knife is translated.
    const bool isSkin = id >= InventoryExtension::EndOfBoxes;
    for (size_t i = 0; i < (isSkin ? 1 : words.size()); i++) {
        words[i] = Engine::Localization::Find("Items." + words[i]).value_or(words[i]);
    }
    const std::string kind = words.front();
    words.erase(words.begin());
    return kind + " \"" + Engine::Join(words, " ") + "\"";
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
