#pragma once

#include <deque>
#include <map>

#include "engine/drawing/Sprite.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/room/RoomSingleton.h"

namespace Vornhelm::Tarnwick::Game {

/// Defines the avatar of players who have none.
class AvatarConfig : public Asset {
    REFLECTED(AvatarConfig, Asset)

  public:
    const AssetRef<Texture>& EmptyAvatar() const { return _emptyAvatar; }

  private:
    AssetRef<Texture> _emptyAvatar;
};

/// The players' avatars. Each client publishes its own player's, and all are stored in one texture.
class AvatarSupport : public RoomSingleton<AvatarSupport> {
    REFLECTED(AvatarSupport, RoomSingleton<AvatarSupport>)

  public:
    /// Called once per match, for at most 18 players; throws ArgumentError for more. Throws
    /// InvalidOperationError the second time.
    void Initialize(int playerCount);

    /// Returns the player's avatar, or the default one. Valid for as long as the player is in the room.
    static AssetRef<Sprite> GetAvatar(const RoomPlayer& player);
    /// Publishes the local player's avatar, a JPEG or PNG of any size. Does nothing if it is empty, and only
    /// logs an error if it cannot be read.
    static void SetLocalAvatar(const Bytes& picture);

    void OnPlayerEntered(const RoomPlayer& player) override { LoadAvatar(player); }
    void OnPlayerLeft(const RoomPlayer& player) override;
    void OnPlayerPropertiesChanged(const Realtime::ListRef& playerAndChanges) override;

  private:
    AssetRef<Sprite> CreateSlot(int number) const;
    /// Only loads one avatar per player while they are in the room: players who change theirs keep the old
    /// one until they rejoin.
    void LoadAvatar(const RoomPlayer& player);
    void CopyToSlot(const Texture& picture, const Sprite& slot);

    std::shared_ptr<Texture> _atlas;
    AssetRef<Sprite> _defaultSprite;
    std::deque<AssetRef<Sprite>> _freeSprites;
    std::map<int32_t, AssetRef<Sprite>> _assignedSprites;  // by actor number
};

}  // namespace Vornhelm::Tarnwick::Game
