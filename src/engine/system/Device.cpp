#include "engine/system/Device.h"

#include <unistd.h>

#include "engine/data/Files.h"
#include "engine/runtime/Guid.h"
#include "engine/runtime/Text.h"

namespace Engine {

Device& Device::Current() {
    static Device& device = *new Device;
    return device;
}

void Device::DetectMemoryAndId() {
    memory = int((int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE)) >> 20);

    const std::filesystem::path file = dataFolder / "device";
    if (const auto content = ReadFile(file)) id = Trim(AsText(*content));
    if (id.empty()) {
        id = NewGuid();
        WriteFile(file, id);
    }
}

}  // namespace Engine
