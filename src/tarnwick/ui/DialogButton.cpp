#include "tarnwick/ui/DialogButton.h"

#include "engine/runtime/Error.h"

namespace Vornhelm::Tarnwick {

DialogButton::DialogButton(std::optional<std::string> name) {
    if (!name) throw Engine::ArgumentNullError("a dialog button needs a name");
    _name = std::move(*name);
}

}  // namespace Vornhelm::Tarnwick
