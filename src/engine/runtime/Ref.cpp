#include "engine/runtime/Ref.h"

namespace Engine {

void ThrowEmptyReference(const std::type_info& type) {
    throw NullReferenceError("an empty reference to " + NameOf(type) + " was used");
}

}  // namespace Engine
