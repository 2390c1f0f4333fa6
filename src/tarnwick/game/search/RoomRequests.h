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

/// Who may come into a room. Only public ones are listed; a private one admits its expected players.
enum class RoomAccess : int32_t { Public = 0, FriendsOnly = 1, Private = 2 };
ENUM_NAMES(RoomAccess, Public, FriendsOnly, Private)

/// What a player wants of the room client.
class RoomRequest {
  public:
    /// His user id at the room service.
    const std::string& FirstText() const { return _firstText; }
    void SetFirstText(std::string text) { _firstText = std::move(text); }
    /// The name under which the others see him.
    const std::string& SecondText() const { return _secondText; }
    void SetSecondText(std::string text) { _secondText = std::move(text); }
    /// Both, of the player who is signed in.
    void SetLocalPlayer();
    /// The lobby; empty means that of the application's version.
    const std::string& ThirdText() const { return _thirdText; }
    void SetThirdText(std::string text) { _thirdText = std::move(text); }
    /// Whether he belongs among newcomers; None makes no difference.
    TriState Flag() const { return _flag; }
    void SetFlag(TriState flag) { _flag = flag; }

  protected:
    RoomRequest() = default;

  private:
    std::string _firstText, _secondText, _thirdText;
    TriState _flag = TriState::None;
};

/// A request that names a mode, and the levels that will do; none means any.
class RoomOfModeRequest : public RoomRequest {
  public:
    using LevelList = std::vector<AssetRef<Level::LevelDefinition>>;

    const AssetRef<Game::GameMode>& GameMode() const { return _gameMode; }
    const LevelList& Levels() const { return _levels; }
    void SetLevels(LevelList levels) { _levels = std::move(levels); }

  protected:
    explicit RoomOfModeRequest(AssetRef<Game::GameMode> gameMode) : _gameMode(std::move(gameMode)) {
        if (!_gameMode) throw ArgumentNullError("a room needs a game mode");
    }

  private:
    AssetRef<Game::GameMode> _gameMode;
    LevelList _levels;
};

/// Asks for a new room.
class CreateRoomOptions : public RoomOfModeRequest {
  public:
    explicit CreateRoomOptions(AssetRef<Game::GameMode> gameMode) : RoomOfModeRequest(std::move(gameMode)) {}

    /// User ids for which places are kept.
    const std::vector<std::string>& ExpectedPlayers() const { return _expectedPlayers; }
    void SetExpectedPlayers(std::vector<std::string> players) { _expectedPlayers = std::move(players); }
    RoomAccess Visibility() const { return _visibility; }
    void SetVisibility(RoomAccess visibility) { _visibility = visibility; }
    /// The session id that the room carries.
    int32_t Number() const { return _number; }
    void SetNumber(int32_t number) { _number = number; }
    /// The room's name behind that of the mode; empty means a new one.
    const std::string& Text() const { return _text; }
    void SetText(std::string text) { _text = std::move(text); }

  private:
    std::vector<std::string> _expectedPlayers;
    RoomAccess _visibility = RoomAccess::Public;
    int32_t _number = 0;
    std::string _text;
};

/// Asks for any room that fits; a new one is created when there is none.
class RoomSearchFilter : public RoomOfModeRequest {
  public:
    explicit RoomSearchFilter(AssetRef<Game::GameMode> gameMode) : RoomOfModeRequest(std::move(gameMode)) {}

    /// User ids for which places are kept.
    const std::vector<std::string>& Texts() const { return _texts; }
    void SetTexts(std::vector<std::string> texts) { _texts = std::move(texts); }
    /// Also takes a room in which nobody else is.
    bool FirstFlag() const { return _firstFlag; }
    void SetFirstFlag(bool flag) { _firstFlag = flag; }
    /// Creates a room after one narrow search, without a second, wider one.
    bool SecondFlag() const { return _secondFlag; }
    void SetSecondFlag(bool flag) { _secondFlag = flag; }
    /// For who leaves a room because nobody plays there. He goes to a match that has got at least that far,
    /// or else meets all who have left such a room.
    void SetFormerRoom(std::string name, uint8_t leastState) {
        _formerRoom = std::move(name);
        _leastState = leastState;
    }
    const std::string& FormerRoom() const { return _formerRoom; }
    uint8_t LeastState() const { return _leastState; }

  private:
    std::vector<std::string> _texts;
    bool _firstFlag = false;
    bool _secondFlag = false;
    std::string _formerRoom;
    uint8_t _leastState = 0;
};

/// Asks for one named room.
class JoinRoomRequest : public RoomRequest {
  public:
    explicit JoinRoomRequest(std::string roomName) : _roomName(std::move(roomName)) {}
    const std::string& RoomName() const { return _roomName; }

  private:
    std::string _roomName;
};

/// Where a search or creation ended.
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
