#include "tarnwick/core/Preferences.h"

#include "engine/system/Device.h"

namespace Vornhelm::Tarnwick {

Engine::PreferenceStore& Preferences() {
    using namespace Engine;
    static PreferenceStore& store = *new PreferenceStore(Device::Current().dataFolder / "preferences.json");
    return store;
}

}  // namespace Vornhelm::Tarnwick
