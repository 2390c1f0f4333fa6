#pragma once

#include "tarnwick/core/JsonStore.h"

namespace Vornhelm::Tarnwick::Settings {

/// Creates all settings stores with the same storage. Every start of the menu does so again: the stores then
/// read their records anew and drop the listeners of screens that are gone.
class LoaderSettings {
  public:
    static void Initialize(const std::shared_ptr<IJsonStore>& storage);
    /// Does nothing if this was done before.
    static void EnsureInitialized();

  private:
    static inline bool _initialized = false;
};

}  // namespace Vornhelm::Tarnwick::Settings
