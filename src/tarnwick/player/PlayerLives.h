#pragma once

#include <cstdint>
#include <functional>

#include "engine/runtime/OrderedMap.h"

namespace Vornhelm::Tarnwick::Player {

/// Who may begin a life. A changed game would otherwise heal itself with a new one, come back in the middle
/// of a round, or never be without its protection.
///
/// Every client judges by the times of calls and by what the room has said before them, which is the same for
/// all. Who joins later doesn't know what came before him, so he believes it; what the others refuse is not
/// kept for him.
class PlayerLives {
  public:
    // --- The rules of a match; without them anybody begins lives as he likes ---

    /// Whether the match lets a player come in at a moment of the server's time, in seconds.
    void SetTest(std::function<bool(int32_t player, double time)> isPossible) {
        _isPossible = std::move(isPossible);
    }
    /// While the test holds, only the dead begin another life, after at least so many seconds.
    void SetPause(float seconds, std::function<bool()> isFighting);

    // --- What happens ---

    /// The match goes on, and everybody begins another life at once.
    void ExpectAll() { _lives.Clear(); }
    /// Who goes over to the other side while he is dead doesn't wait.
    void ChangeSides(int32_t player);
    /// A player has died, by another one's hand or by his own.
    void End(int32_t player, double time, bool wasKilled);

    enum class Beginning {
        Refused,
        Unprotected,  // he has given up a life that had just begun
        Allowed,
    };
    Beginning Begin(int32_t player, double time, bool isFromBeforeJoin);

  private:
    struct Life {
        double began = 0;
        double isReplacedUntil = 0;  // so long another one may follow before its end
        double ended = -1;           // below 0: it goes on
        bool wasKilled = false;
        bool hasChangedSides = false;
    };
    bool MayFollow(int32_t player, const Life& last, double time);

    std::function<bool(int32_t, double)> _isPossible;
    float _pause = 0;
    std::function<bool()> _isFighting;
    /// The last one of each player, by actor numbers. Who is not among them may begin one.
    Engine::OrderedMap<int32_t, Life> _lives;
    /// When somebody has come back at once, because he had changed sides.
    Engine::OrderedMap<int32_t, double> _returns;
};

}  // namespace Vornhelm::Tarnwick::Player
