#include "engine/scene/Asset.h"

namespace Engine {

FIELDS(Asset)

}  // namespace Engine
