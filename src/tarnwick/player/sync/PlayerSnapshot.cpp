#include "tarnwick/player/sync/PlayerSnapshot.h"

#include "tarnwick/level/LevelModel.h"

namespace Vornhelm::Tarnwick::Player {
namespace {

constexpr float Fastest = 1000;  // metres per second

void Check(const Movement::MovementSnapshot& movement) {
    if (movement.Position.Length() > Level::LevelModel::MaxRadius || movement.Velocity.Length() > Fastest ||
        !std::isfinite(movement.ModelEuler.Length())) {
        throw OutOfRangeError("a player's snapshot has an impossible position, velocity or rotation");
    }
    using enum Movement::MovementStateId;
    if (movement.State < Jump || movement.State > Crouch)
        throw OutOfRangeError(Format("there is no movement state {0}", int(movement.State)));
}

}  // namespace

void PlayerSnapshot::Serialize(MessageWriter& writer) const {
    TimedSnapshot::Serialize(writer);
    Movement->Serialize(writer);
    Animation->Serialize(writer);
    Aim->Serialize(writer);
    Weaponry->Serialize(writer);
}

void PlayerSnapshot::Deserialize(MessageReader& reader) {
    TimedSnapshot::Deserialize(reader);
    const auto read = [&](TimedSnapshot& part) {
        part.Time = Time;
        part.Deserialize(reader);
    };
    read(*Movement);
    Check(*Movement);
    read(*Animation);
    read(*Aim);
    read(*Weaponry);
}

}  // namespace Vornhelm::Tarnwick::Player
