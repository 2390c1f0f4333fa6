#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Routine.h"

namespace Engine {

/// Has worker threads read all files below these folders of assets that are no text, so that loading them
/// finds them ready. They wait for it as long as the result is kept.
std::shared_ptr<Operation> ReadAhead(const std::vector<std::string>& folders);

/// Has the system fetch all files below these folders from the disk, for whoever reads them later. That takes
/// none of the game's memory: the system forgets them again when it needs the place.
void FetchFromDisk(const std::vector<std::string>& folders);

}  // namespace Engine
