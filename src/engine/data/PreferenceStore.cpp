#include "engine/data/PreferenceStore.h"

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/runtime/Journal.h"

namespace Engine {

PreferenceStore::PreferenceStore(std::filesystem::path path) : _path(std::move(path)) {
    const auto content = ReadFile(_path);
    if (!content) return;
    try {
        const Json tree = Json::Parse(AsText(*content));
        for (const auto& [key, text] : tree.AsMap()) _texts.Add(key, text.AsText());
    } catch (const Error&) {
        Journal::Record(std::current_exception(), "reading " + _path.string());
        _texts.Clear();
        std::error_code ignored;  // what cannot be kept is lost with the next Save
        std::filesystem::rename(_path, _path.string() + ".broken", ignored);
    }
}

std::string PreferenceStore::Get(std::string_view key) const {
    const std::string* text = _texts.Find(key);
    return text ? *text : std::string();
}

void PreferenceStore::Set(std::string key, std::string text) {
    _texts.Set(std::move(key), std::move(text));
    _isChanged = true;
}

void PreferenceStore::Delete(std::string_view key) {
    if (_texts.Remove(key)) _isChanged = true;
}

void PreferenceStore::KeepLatest(size_t count, const std::function<bool(std::string_view)>& fits) {
    std::vector<std::string> keys;
    for (const auto& [key, text] : _texts) {
        if (fits(key)) keys.push_back(key);
    }
    for (size_t i = 0; i + count < keys.size(); i++) Delete(keys[i]);
}

void PreferenceStore::Save() {
    if (!_isChanged) return;
    JsonMap tree;
    for (const auto& [key, text] : _texts) tree.Add(key, text);
    WriteFile(_path, Json(std::move(tree)).Write(), FileReaders::OwnerOnly);
    _isChanged = false;
}

}  // namespace Engine
