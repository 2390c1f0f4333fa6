#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/runtime/Enum.h"
#include "tarnwick/backend/client/core/Guarded.h"

namespace Vornhelm::Brannic {

/// A room of the room service in which players play a match together.
struct GameRoomRecord {
    std::string Region;
    std::string RoomName;
    std::string Version;  // of the game that created the room
    std::map<std::string, std::string> Properties = {};
};

namespace Player {

enum class OnlineStatus : std::int32_t {
    StateOffline,
    StateOnline,
    StateBusy,
    StateAway,
    StateSnooze,
    StateLookingToTrade,
    StateLookingToPlay
};
ENUM_NAMES(OnlineStatus, StateOffline, StateOnline, StateBusy, StateAway, StateSnooze, StateLookingToTrade,
           StateLookingToPlay)

/// What a player is playing. Immutable: each change replaces the whole record.
struct PlayInGame {
    std::string GameCode;
    std::string GameVersion;
    std::string LobbyId;                             // empty if the player is in no lobby
    std::shared_ptr<const GameRoomRecord> GameRoom;  // null if the player is in no room
};

/// Whether a player is online, and what they are playing. Several records of one player may share it.
class PlayerStatus {
  public:
    explicit PlayerStatus(OnlineStatus status = {}) : _onlineStatus(status) {}
    PlayerStatus(std::shared_ptr<const PlayInGame> game, OnlineStatus status)
        : _playInGame(std::move(game)), _onlineStatus(status) {}

    /// May be null for strangers, and if the player is in neither a lobby nor a room.
    std::shared_ptr<const PlayInGame> GetPlayInGame() const { return _playInGame.Get(); }
    void SetPlayInGame(std::shared_ptr<const PlayInGame> game) { _playInGame.Set(std::move(game)); }
    OnlineStatus GetOnlineStatus() const { return _onlineStatus.Get(); }
    void SetOnlineStatus(OnlineStatus status) { _onlineStatus.Set(status); }

  private:
    Guarded<std::shared_ptr<const PlayInGame>> _playInGame;
    Guarded<OnlineStatus> _onlineStatus;
};

}  // namespace Player

using Player::OnlineStatus;
using Player::PlayerStatus;
using Player::PlayInGame;

}  // namespace Vornhelm::Brannic
