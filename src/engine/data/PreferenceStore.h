#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/runtime/OrderedMap.h"

namespace Engine {

/// Texts that the game keeps from one run to the next, by key, in one file. Changes stay in memory until
/// they are saved.
class PreferenceStore {
  public:
    /// Reads the file. If it is missing, the store is empty. If it is damaged, the error is recorded, the
    /// file is renamed to end with ".broken", and the store starts empty.
    explicit PreferenceStore(std::filesystem::path path);

    /// Returns an empty text if there is no such key.
    std::string Get(std::string_view key) const;
    bool Has(std::string_view key) const { return _texts.Contains(key); }
    void Set(std::string key, std::string text);
    void Delete(std::string_view key);
    /// Of the keys that fit, keeps only the `count` most recently added ones.
    void KeepLatest(size_t count, const std::function<bool(std::string_view)>& fits);

    /// All changes are on disk when this returns. Throws FileError if they could not be written; the next
    /// call then tries again.
    void Save();
    /// Saves on a worker thread, so that the frame does not wait for the disk. A crash may lose the changes.
    /// Failures are recorded.
    void SaveInBackground();

  private:
    using Texts = OrderedMap<std::string, std::string>;
    struct Disk;

    std::filesystem::path _path;
    Texts _texts;
    bool _isChanged = false;
    std::shared_ptr<Disk> _disk;  // shared with the threads that are still writing
};

}  // namespace Engine
