#pragma once

#include <deque>
#include <map>

#include "engine/drawing/Sprite.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/room/RoomSingleton.h"

namespace Vornhelm::Tarnwick::Game {

/// Which picture stands for players who have none.
class AvatarConfig : public Asset {
    REFLECTED(AvatarConfig, Asset)

  public:
    const AssetRef<Texture>& EmptyAvatar() const { return _emptyAvatar; }

  private:
    AssetRef<Texture> _emptyAvatar;
};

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

    void OnPlayerEntered(const RoomPlayer& player) override { LoadAvatar(player); }
    void OnPlayerLeft(const RoomPlayer& player) override;
    void OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) override;

  private:
    AssetRef<Sprite> CreateSlot(int number) const;
    /// Once for each stay in the room: a player who changes his picture keeps the old one until he comes
    /// back.
    void LoadAvatar(const RoomPlayer& player);
    void CopyToSlot(const Texture& picture, const Sprite& slot);

    std::shared_ptr<Texture> _atlas;
    AssetRef<Sprite> _defaultSprite;
    std::deque<AssetRef<Sprite>> _freeSprites;
    std::map<int32_t, AssetRef<Sprite>> _assignedSprites;  // by actor number
};

}  // namespace Vornhelm::Tarnwick::Game
