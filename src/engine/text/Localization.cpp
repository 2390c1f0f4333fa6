#include "engine/text/Localization.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <unordered_map>

#include "engine/scene/Assets.h"
#include "engine/scene/TextFile.h"

namespace Engine {
namespace {

using Table = std::unordered_map<std::string, std::string>;

std::filesystem::path FileOf(const std::string& language) {
    return std::filesystem::path(Assets::Folder()) / "texts" / (language + ".yaml");
}

void Add(const TextValue& value, const std::string& term, Table& table) {
    if (value.kind == TextValue::Kind::Text) table[term] = value.text;
    for (const TextValue& item : value.items)
        Add(item, term.empty() ? item.key : term + "." + item.key, table);
}

/// The language whose table has all texts.
constexpr char Original[] = "English";

struct Tables {
    std::string language = Original;
    std::map<std::string, Table> byLanguage;
    Event<> changed;

    const Table& Of(const std::string& name) {
        const auto found = byLanguage.find(name);
        if (found != byLanguage.end()) return found->second;
        const TextFile file(FileOf(name).string());
        Table table;
        Add(file.Root(), "", table);
        return byLanguage[name] = std::move(table);
    }
};

Tables& All() {
    static auto* const tables = new Tables;
    return *tables;
}

}  // namespace

std::vector<std::string> Localization::Languages() {
    std::vector<std::string> names;
    std::error_code none;
    for (const auto& entry : std::filesystem::directory_iterator(FileOf("").parent_path(), none)) {
        if (entry.path().extension() == ".yaml") names.push_back(entry.path().stem().string());
    }
    std::sort(names.begin(), names.end());
    return names;
}

const std::string& Localization::Language() {
    return All().language;
}

void Localization::SetLanguage(const std::string& language) {
    All().Of(language);  // throws if it has no table
    if (language == All().language) return;
    All().language = language;
    All().changed.Raise();
}

void Localization::ChooseLanguage(const std::vector<std::string>& codes) {
    const std::vector<std::string> languages = Languages();
    for (const std::string& code : codes) {
        for (const std::string& language : languages) {
            const Table& table = All().Of(language);
            const auto own = table.find("Language.Code");
            if (own != table.end() && own->second == code) return SetLanguage(language);
        }
    }
}

Event<>& Localization::LanguageChanged() {
    return All().changed;
}

std::optional<std::string> Localization::Find(const std::string& term, bool, int, bool, bool,
                                              const Ref<SceneObject>&,
                                              const std::optional<std::string>& overrideLanguage) {
    for (const std::string& language : {overrideLanguage.value_or(All().language), std::string(Original)}) {
        const Table& table = All().Of(language);
        const auto found = table.find(term);
        if (found != table.end()) return found->second;
    }
    return std::nullopt;
}

}  // namespace Engine
