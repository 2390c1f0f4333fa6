#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

namespace Game {
class GameMode;
}
namespace Level {
class LevelDefinition;
}

enum class TriState : int32_t { None = 0, True = 1, False = 2 };
ENUM_NAMES(TriState, None, True, False)

/// Who may enter a room. Only public rooms are listed. A private one admits its expected players.
enum class RoomAccess : int32_t { Public = 0, FriendsOnly = 1, Private = 2 };
ENUM_NAMES(RoomAccess, Public, FriendsOnly, Private)

/// A player's request to the room client.
class RoomRequest {
  public:
    /// The player's user id at the room service.
    const std::string& FirstText() const { return _firstText; }
    void SetFirstText(std::string text) { _firstText = std::move(text); }
    /// The name that other players see.
    const std::string& SecondText() const { return _secondText; }
    void SetSecondText(std::string text) { _secondText = std::move(text); }
    /// Sets the user id and the name to those of the signed-in player.
    void SetLocalPlayer();
    /// The lobby; empty for that of the application's version.
    const std::string& ThirdText() const { return _thirdText; }
    void SetThirdText(std::string text) { _thirdText = std::move(text); }
    /// Whether the player counts as new. Searches only find rooms with the same flag; None finds all.
    TriState Flag() const { return _flag; }
    void SetFlag(TriState flag) { _flag = flag; }

  protected:
    RoomRequest() = default;

  private:
    std::string _firstText, _secondText, _thirdText;
    TriState _flag = TriState::None;
};

/// A request with a mode and the accepted levels; no levels means any.
class GameModeRoomRequest : public RoomRequest {
  public:
    using LevelList = std::vector<AssetRef<Level::LevelDefinition>>;

    const AssetRef<Game::GameMode>& GameMode() const { return _gameMode; }
    const LevelList& Levels() const { return _levels; }
    void SetLevels(LevelList levels) { _levels = std::move(levels); }

  protected:
    explicit GameModeRoomRequest(AssetRef<Game::GameMode> gameMode) : _gameMode(std::move(gameMode)) {
        if (!_gameMode) throw ArgumentNullError("a room needs a game mode");
    }

  private:
    AssetRef<Game::GameMode> _gameMode;
    LevelList _levels;
};

/// Asks for a new room.
class CreateRoomOptions : public GameModeRoomRequest {
  public:
    explicit CreateRoomOptions(AssetRef<Game::GameMode> gameMode)
        : GameModeRoomRequest(std::move(gameMode)) {}

    /// The user ids for which places are reserved.
    const std::vector<std::string>& ExpectedPlayers() const { return _expectedPlayers; }
    void SetExpectedPlayers(std::vector<std::string> players) { _expectedPlayers = std::move(players); }
    RoomAccess Visibility() const { return _visibility; }
    void SetVisibility(RoomAccess visibility) { _visibility = visibility; }
    /// The room's session id.
    int32_t Number() const { return _number; }
    void SetNumber(int32_t number) { _number = number; }
    /// The room's name after that of the mode; empty to generate one.
    const std::string& Text() const { return _text; }
    void SetText(std::string text) { _text = std::move(text); }

  private:
    std::vector<std::string> _expectedPlayers;
    RoomAccess _visibility = RoomAccess::Public;
    int32_t _number = 0;
    std::string _text;
};

/// Asks for any matching room. If there is none, a new one is created.
class RoomSearchFilter : public GameModeRoomRequest {
  public:
    explicit RoomSearchFilter(AssetRef<Game::GameMode> gameMode) : GameModeRoomRequest(std::move(gameMode)) {}

    /// The user ids for which places are reserved.
    const std::vector<std::string>& Texts() const { return _texts; }
    void SetTexts(std::vector<std::string> texts) { _texts = std::move(texts); }
    /// Whether to accept a room without other players.
    bool FirstFlag() const { return _firstFlag; }
    void SetFirstFlag(bool flag) { _firstFlag = flag; }
    /// Whether to create a room after one narrow search, without a second, wider one.
    bool SecondFlag() const { return _secondFlag; }
    void SetSecondFlag(bool flag) { _secondFlag = flag; }
    /// For players who leave a room because nobody is playing there. They enter a match that has reached at
    /// least `minState`, or otherwise meet others who have left such a room.
    void SetFormerRoom(std::string name, uint8_t minState) {
        _formerRoom = std::move(name);
        _minState = minState;
    }
    const std::string& FormerRoom() const { return _formerRoom; }
    uint8_t MinState() const { return _minState; }

  private:
    std::vector<std::string> _texts;
    bool _firstFlag = false;
    bool _secondFlag = false;
    std::string _formerRoom;
    uint8_t _minState = 0;
};

/// Asks for one named room.
class JoinRoomRequest : public RoomRequest {
  public:
    explicit JoinRoomRequest(std::string roomName) : _roomName(std::move(roomName)) {}
    const std::string& RoomName() const { return _roomName; }

  private:
    std::string _roomName;
};

/// The result of a search or creation.
class RoomResult {
  public:
    RoomResult(std::string regionCode, std::string roomName)
        : _firstText(std::move(regionCode)), _secondText(std::move(roomName)) {}
    /// The region's code.
    const std::string& FirstText() const { return _firstText; }
    /// The room's full name.
    const std::string& SecondText() const { return _secondText; }

  private:
    std::string _firstText, _secondText;
};

}  // namespace Vornhelm::Tarnwick
