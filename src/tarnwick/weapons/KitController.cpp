#include "tarnwick/weapons/KitController.h"

namespace Vornhelm::Tarnwick::Inventory {

FIELDS(KitController)

void KitController::Take(float) {
    throw NotImplementedError("a kit is never taken in hand");
}
void KitController::Put() {
    throw NotImplementedError("a kit is never put away");
}

}  // namespace Vornhelm::Tarnwick::Inventory
