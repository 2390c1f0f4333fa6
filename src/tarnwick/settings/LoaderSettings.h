#pragma once

#include "tarnwick/core/JsonStore.h"

namespace Vornhelm::Tarnwick::Settings {

/// Creates all settings stores with the same storage. Every start of the menu does so again: the new stores
/// read their records again, and the listeners of screens that are gone are dropped.
class LoaderSettings {
  public:
    static void Initialize(const std::shared_ptr<IJsonStore>& storage);
    /// Uses the device's preferences as storage. Does nothing if the stores have been initialised before.
    static void EnsureInitialized();

  private:
    static inline bool _initialized = false;
};

}  // namespace Vornhelm::Tarnwick::Settings
