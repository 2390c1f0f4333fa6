#include "tarnwick/core/JsonStore.h"

#include "tarnwick/core/Preferences.h"

namespace Vornhelm::Tarnwick {

std::string LocalJsonStore::ReadText(const std::string& key) const {
    const std::string text = Preferences().Get(key);
    const Log& log = Log::Of<LocalJsonStore>();
    if (log.IsDebugEnabled()) log.DebugFormat("read {0}: {1}", key, text);
    return text;
}

Routine LocalJsonStore::WriteTextRoutine(std::string key, std::string json) {
    const Log& log = Log::Of<LocalJsonStore>();
    if (log.IsDebugEnabled()) log.DebugFormat("write {0}: {1}", key, json);
    Preferences().Set(key, json);
    Preferences().Save();
    co_yield Wait::Frame();
}

}  // namespace Vornhelm::Tarnwick
