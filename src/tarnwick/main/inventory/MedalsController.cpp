#include "tarnwick/main/inventory/MedalsController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(MedalsController, _closeButton)

}  // namespace Vornhelm::Tarnwick::Main::Inventory
