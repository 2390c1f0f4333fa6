#pragma once

#include "engine/scene/JsonRecords.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick {

/// Stores settings as JSON, by key.
class IJsonStore {
  public:
    virtual ~IJsonStore() = default;

    /// Returns the stored record, or `defaultValue` if there is none. Throws if the text is damaged.
    template <class T>
    T Read(const std::string& key, T defaultValue) const {
        const std::string text = ReadText(key);
        return text.empty() ? std::move(defaultValue) : FromJson<T>(Json::Parse(text));
    }
    /// Writes, or at least starts to write, in its first step. Ends one frame later at the latest.
    template <class T>
    Routine WriteRoutine(const std::string& key, const T& value) {
        return WriteTextRoutine(key, ToJson(value).Write());
    }

    /// Returns an empty text if nothing is stored.
    virtual std::string ReadText(const std::string& key) const = 0;
    virtual Routine WriteTextRoutine(std::string key, std::string json) = 0;
};

/// Stores records in the device's preferences.
class LocalJsonStore : public IJsonStore {
  public:
    std::string ReadText(const std::string& key) const override;
    Routine WriteTextRoutine(std::string key, std::string json) override;
};

}  // namespace Vornhelm::Tarnwick
