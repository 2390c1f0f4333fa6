#include "tarnwick/backend/client/models/InventoryRecords.h"

namespace Vornhelm::Brannic {

void CurrencyAmounts::AddAmount(std::int32_t currency, std::int32_t amount) {
    const std::int32_t* present = Find(currency);
    Set(currency, (present ? *present : 0) + amount);
}

}  // namespace Vornhelm::Brannic
