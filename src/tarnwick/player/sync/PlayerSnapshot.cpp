#include "tarnwick/player/sync/PlayerSnapshot.h"

namespace Vornhelm::Tarnwick::Player {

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
    read(*Animation);
    read(*Aim);
    read(*Weaponry);
}

}  // namespace Vornhelm::Tarnwick::Player
