#include "engine/data/PreferenceStore.h"

#include <atomic>
#include <mutex>

#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/ThreadPool.h"

namespace Engine {

struct PreferenceStore::Disk {
    std::atomic<unsigned> lastAsked = 0;  // the number of write requests

    void Write(const std::filesystem::path& path, const Texts& texts, unsigned number) {
        const std::lock_guard lock(_mutex);
        if (number < _lastWritten) return;  // a later request was faster
        JsonMap tree;
        for (const auto& [key, text] : texts) tree.Add(key, text);
        WriteFile(path, Json(std::move(tree)).Write(), FileAccess::OwnerOnly);
        _lastWritten = number;
    }

  private:
    std::mutex _mutex;
    unsigned _lastWritten = 0;
};

PreferenceStore::PreferenceStore(std::filesystem::path path)
    : _path(std::move(path)), _disk(std::make_shared<Disk>()) {
    try {
        const auto content = ReadFile(_path);
        if (!content) return;
        const Json tree = Json::Parse(AsText(*content));
        for (const auto& [key, text] : tree.AsMap()) _texts.Add(key, text.AsText());
    } catch (const Error&) {
        Journal::Record(std::current_exception(), "reading " + _path.string());
        _texts.Clear();
        std::error_code ignored;  // if it cannot be renamed, the next Save overwrites it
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
    _disk->Write(_path, _texts, ++_disk->lastAsked);
    _isChanged = false;
}

void PreferenceStore::SaveInBackground() {
    if (!_isChanged) return;
    // Leave _isChanged set: the next Save must still guarantee that the changes are on disk.
    ThreadPool::Queue([disk = _disk, path = _path, texts = _texts, number = ++_disk->lastAsked] {
        disk->Write(path, texts, number);
    });
}

}  // namespace Engine
