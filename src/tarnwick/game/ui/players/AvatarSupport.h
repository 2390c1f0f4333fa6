#pragma once

#include "tarnwick/room/RoomSingleton.h"

namespace Engine {
class Sprite;
}

namespace Vornhelm::Tarnwick::Game {

/// The players' pictures. Each player publishes his own; all of them lie in one texture.
class AvatarSupport : public RoomSingleton<AvatarSupport> {
    REFLECTED(AvatarSupport, RoomSingleton<AvatarSupport>)

  public:
    /// Once a match, for at most 18 players (ArgumentError). InvalidOperationError the second time.
    void Initialize(int playerCount);

    /// The player's picture, or one for those who have none. Valid as long as he is in the room.
    static AssetRef<Sprite> GetAvatar(const RoomPlayer& player);
    /// Publishes the local player's picture, a JPEG or PNG of any size. Without one nothing happens; one that
    /// cannot be read is only recorded.
    static void SetLocalAvatar(const Bytes& picture);
};

}  // namespace Vornhelm::Tarnwick::Game
