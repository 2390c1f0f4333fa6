#include "tarnwick/game/ui/players/AvatarSupport.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(AvatarSupport)

void AvatarSupport::Initialize(int playerCount) {}
AssetRef<Sprite> AvatarSupport::GetAvatar(const RoomPlayer& player) {
    return {};
}
void AvatarSupport::SetLocalAvatar(const Bytes& picture) {}

}  // namespace Vornhelm::Tarnwick::Game
