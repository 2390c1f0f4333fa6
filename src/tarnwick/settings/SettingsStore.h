#pragma once

#include "tarnwick/core/JsonStore.h"

namespace Vornhelm::Tarnwick::Settings {

/// Returns the key of a store's record. Each device only reads what it has written itself.
std::string SettingsKey(const std::string& name);

/// Returns the members of a stored record, or none if the text is malformed.
JsonMap ParseSettings(const std::string& json);
/// Returns false if the record's field of that name is an enum with an unknown value.
bool IsKnownSetting(const Type& type, const std::string& name, const void* record);

/// Reads a record from a stored text. Fields with malformed or unknown values stay as they are.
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

/// Holds one record of settings for the whole application, and reports its changes. `Self` is the derived
/// store. It has a `Name`, and may have its own `Apply` and `AfterWrite`.
///
/// Screens change the record in place and then run `ApplySettingsRoutine`.
template <class Self, class Record>
class SettingsStore {
  public:
    using RecordRef = std::shared_ptr<Record>;

    /// Returns the store. If there is none yet, creates it with the device's preferences as storage.
    static Self& Instance() {
        if (!_instance) Create(std::make_shared<LocalJsonStore>());
        return *_instance;
    }
    /// Reads the record, and replaces an earlier store and its listeners.
    static void Create(std::shared_ptr<IJsonStore> storage) {
        if (!storage) throw ArgumentNullError("settings need a storage");
        _instance = std::make_shared<Self>(std::move(storage));
    }

    static Record CreateDefaults() { return Record(); }

    const RecordRef& Settings() const { return _settings; }

    void AddChangedListener(const Action<RecordRef>& listener) { _changed.Add(listener); }
    void RemoveChangedListener(const Action<RecordRef>& listener) { _changed.Remove(listener); }

    /// Makes the record current, notifies the listeners, and then stores it.
    Routine ApplySettingsRoutine(RecordRef record) {
        const std::shared_ptr<Self> kept = _instance;  // the menu's next start replaces the store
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
