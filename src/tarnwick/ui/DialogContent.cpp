#include "tarnwick/ui/DialogContent.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(DialogContent)

}  // namespace Vornhelm::Tarnwick::UI
