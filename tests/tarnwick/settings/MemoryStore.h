#pragma once

#include <map>

#include "tarnwick/core/JsonStore.h"

namespace Vornhelm::Tarnwick {

/// Keeps stored records where a test can see and change them.
class MemoryStore : public IJsonStore {
  public:
    std::map<std::string, std::string> texts;
    /// Whether the device is full.
    bool isFull = false;

    std::string ReadText(const std::string& key) const override {
        const auto found = texts.find(key);
        return found == texts.end() ? "" : found->second;
    }
    Routine WriteTextRoutine(std::string key, std::string json) override {
        if (isFull) throw Error("no room left");
        texts[key] = json;
        co_yield Wait::Frame();
    }
};

}  // namespace Vornhelm::Tarnwick
