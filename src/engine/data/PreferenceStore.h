#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/runtime/OrderedMap.h"

namespace Engine {

/// Texts that the game remembers from one run to the next, by key, in one file. Changes are in memory until
/// Save.
class PreferenceStore {
  public:
    /// Reads the file; a missing one is an empty store. One that cannot be understood is kept beside as
    /// ".broken" and recorded, and the store starts empty.
    explicit PreferenceStore(std::filesystem::path path);

    /// An absent key reads as empty text.
    std::string Get(std::string_view key) const;
    bool Has(std::string_view key) const { return _texts.Contains(key); }
    void Set(std::string key, std::string text);
    void Delete(std::string_view key);
    /// Of the keys that fit, only so many stay: those that were first set last.
    void KeepLatest(size_t count, const std::function<bool(std::string_view)>& fits);

    /// All changes are on disk when this returns; FileError when they could not be written. They are kept
    /// then, and the next call tries again.
    void Save();
    /// The same by a worker thread, for what may get lost and is too much for a frame. A failure is recorded.
    void SaveInBackground();

  private:
    using Texts = OrderedMap<std::string, std::string>;
    struct Disk;

    std::filesystem::path _path;
    Texts _texts;
    bool _isChanged = false;
    std::shared_ptr<Disk> _disk;  // also of the threads that still write
};

}  // namespace Engine
