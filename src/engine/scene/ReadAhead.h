#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Routine.h"

namespace Engine {

/// Has worker threads read the non-text files in these asset folders that are not loaded yet. Those that
/// nothing loads are freed with the returned operation.
std::shared_ptr<Operation> ReadAhead(const std::vector<std::string>& folders);

/// Has the system read all files in these folders from disk, so that reading them later is faster. This takes
/// none of the game's memory: the system drops them when it needs the space.
void FetchFromDisk(const std::vector<std::string>& folders);

}  // namespace Engine
