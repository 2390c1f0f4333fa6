#pragma once

#include "tarnwick/core/JsonStore.h"

namespace Vornhelm::Tarnwick::Settings {

/// The key of a store's record: each device reads only what it wrote itself.
std::string SettingsKey(const std::string& name);

/// The members of a stored record; none when the text is damaged.
JsonMap ParseSettings(const std::string& json);
/// Whether the record holds a value that the game knows under that name.
bool IsKnownSetting(const Type& type, const std::string& name, const void* record);

/// Fills a record from a stored text. What is damaged or unknown keeps its default; the rest is read.
template <class Record>
void ReadSettings(const std::string& json, Record& record) {
    for (const auto& [name, value] : ParseSettings(json)) {
        Record attempt = record;
        try {
            RecordFromJson(JsonMap{{name, value}}, Record::StaticType(), &attempt);
        } catch (const Error&) {
            continue;
        }
        if (IsKnownSetting(Record::StaticType(), name, &attempt)) record = attempt;
    }
}

/// Keeps one record of settings, the same for the whole application, and tells of its changes. `Self` is the
/// deriving store; it has a `Name` and may override what happens with a new record.
///
/// Screens change the record in place and then run `ApplySettingsRoutine`.
template <class Self, class Record>
class SettingsStore {
  public:
    using RecordRef = std::shared_ptr<Record>;

    /// Made over the device's preferences at first use.
    static Self& Instance() {
        if (!_instance) Create(std::make_shared<LocalJsonStore>());
        return *_instance;
    }
    /// Reads the record and replaces an earlier store with its listeners.
    static void Create(std::shared_ptr<IJsonStore> storage) {
        if (!storage) throw ArgumentNullError("settings need a storage");
        _instance = std::make_shared<Self>(std::move(storage));
    }

    static Record CreateDefaults() { return Record(); }

    const RecordRef& Settings() const { return _settings; }

    void AddChangedListener(const Action<RecordRef>& listener) { _changed.Add(listener); }
    void RemoveChangedListener(const Action<RecordRef>& listener) { _changed.Remove(listener); }

    /// Makes the record current, tells the listeners and then writes it.
    Routine ApplySettingsRoutine(RecordRef record) {
        const std::shared_ptr<Self> kept = _instance;  // the menu's next start makes new stores
        _settings = record;
        static_cast<Self*>(this)->Apply(*_settings);
        _changed.Raise(_settings);
        co_yield _storage->WriteRoutine(_key, *_settings);
        static_cast<Self*>(this)->AfterWrite(*_settings);
    }

  protected:
    explicit SettingsStore(std::shared_ptr<IJsonStore> storage)
        : _key(SettingsKey(Self::Name)),
          _storage(std::move(storage)),
          _settings(std::make_shared<Record>(Self::CreateDefaults())) {
        ReadSettings(_storage->ReadText(_key), *_settings);
    }

    void Apply(Record&) {}
    void AfterWrite(Record&) {}

    const std::string _key;
    const std::shared_ptr<IJsonStore> _storage;
    RecordRef _settings;
    Event<RecordRef> _changed;

  private:
    static inline std::shared_ptr<Self> _instance;
};

}  // namespace Vornhelm::Tarnwick::Settings
