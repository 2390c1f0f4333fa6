#include "tarnwick/game/PlayerAttributes.h"

#include <array>

#include "engine/math/Random.h"
#include "engine/runtime/Text.h"

namespace Vornhelm::Tarnwick::Game {

PlayerAttributes PlayerAttributes::CreateTest(bool simulated) {
    static constexpr std::array names{"Ash", "Birch", "Cedar", "Rowan"};
    Engine::Random& random = Engine::Random::Shared();
    const std::string name =
        names[size_t(random.Int(0, int(names.size())))] + Engine::ToText(random.Int(0, 100));
    return {"TEST", simulated ? "Bot " + name : name, {}, InventoryItemId::None, simulated};
}

}  // namespace Vornhelm::Tarnwick::Game
