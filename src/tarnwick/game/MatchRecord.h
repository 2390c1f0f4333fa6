#pragma once

#include "tarnwick/room/RoomCallbacks.h"

namespace Vornhelm::Tarnwick::Game {

/// A log of this client's view of its matches, which tests/play/agree compares with that of other clients.
/// The game itself does not need it: it is off until a file is set.
///
/// All clients learn of the match's next state at the same point in the room's sequence of events. Everything
/// that follows from those events must be identical there: the bomb, the weapons on the ground, everybody's
/// health. Properties that players write themselves take a moment to arrive. Shortly after the match is
/// decided, the master client therefore asks all clients to log them, again at the same point.
///
/// It also logs whether this client is the master client, so that a test can end that client's game.
class MatchRecord : public RoomBehavior {
    REFLECTED(MatchRecord, RoomBehavior)

  public:
    /// Lines are appended to the file. Several clients may share one.
    static void SetFile(const std::string& path) { _path = path; }
    static bool IsWanted() { return !_path.empty(); }

    void OnRoomJoined() override;  // also called when the player rejoins
    void OnRoomPropertiesChanged(const Realtime::TableRef& changes) override;
    void OnMasterClientSwitched(const RoomPlayer&) override { WriteMaster(); }

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    static void WriteMaster();
    void WriteHealth(const std::string& moment, uint8_t state);
    Routine AskForResults();
    void WriteResults(double askedAt);
    static void Write(const std::string& moment, const std::string& facts);

    static inline std::string _path;
    std::string _moment;  // the last one that was logged
    std::string _end;     // the one at which the match was decided
    bool _hasResults = false;
    double _entryTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
