#pragma once

#include "tarnwick/room/RoomCallbacks.h"

namespace Vornhelm::Tarnwick::Game {

/// Writes down what this client holds of its matches, so that it can be compared with what the others hold:
/// tests/play/agree does so. Nobody needs it to play: it is off until somebody names a file.
///
/// The news of the match's next state reach all clients at the same place among the room's events. What
/// follows from those events must be alike there: the bomb, the weapons on the ground, everybody's health.
/// What players write themselves is on its way for a moment. A little after the match was decided the master
/// client asks for it, so that all write it down at the same place, too.
///
/// It also says whether the player is master client, so that a test can end just that one's game.
class MatchRecord : public RoomBehavior {
    REFLECTED(MatchRecord, RoomBehavior)

  public:
    /// Lines are added to the file's end. Several clients may share one.
    static void SetFile(const std::string& path) { _path = path; }
    static bool IsWanted() { return !_path.empty(); }

    void OnRoomJoined() override;  // also when he comes back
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
    std::string _moment;  // the last that was written down
    std::string _end;     // that at which the match was decided
    bool _hasResults = false;
    double _entryTime = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
