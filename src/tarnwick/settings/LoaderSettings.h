#pragma once

#include "tarnwick/core/JsonStore.h"

namespace Vornhelm::Tarnwick::Settings {

/// Makes all stores of settings over one storage. Each start of the menu does, so that they read their
/// records anew and forget the listeners of screens that are gone.
class LoaderSettings {
  public:
    static void Initialize(const std::shared_ptr<IJsonStore>& storage);
    /// Unless it was done before.
    static void EnsureInitialized();

  private:
    static inline bool _initialized = false;
};

}  // namespace Vornhelm::Tarnwick::Settings
