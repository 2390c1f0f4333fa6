#include "engine/canvas/ClipArea.h"

namespace Engine {

FIELDS(ClipArea)

}  // namespace Engine
