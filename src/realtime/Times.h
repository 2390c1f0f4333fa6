#pragma once

/// The durations in a match that depend on each other, in ms: who waits for whom, and for how long.
namespace Realtime {

// --- A connection ---

/// How often each side signals that it is still there.
inline constexpr int KeepAliveInterval = 1000;
/// After this long without a sign of life, each side considers the other lost.
inline constexpr int SilenceLimit = 8000;
/// If a request is not answered within this time, the client gives up the connection.
inline constexpr int AnswerTimeout = 5000;

// --- A player who has lost the connection ---

/// How long the client tries to return to the match.
inline constexpr int ReconnectTimeout = 20'000;
/// How long the place is kept.
inline constexpr int PlaceTimeout = 25'000;
static_assert(ReconnectTimeout + AnswerTimeout <= PlaceTimeout, "the last attempt must still find the place");
/// While the place is kept, a player who joins anew, after a crash, is refused. The client retries at once,
/// so the server delays each refusal by this time.
inline constexpr int RefusalPause = 1000;
inline constexpr int MaxRefusals = 35;
static_assert(MaxRefusals * RefusalPause > SilenceLimit + PlaceTimeout,
              "the former place must be free by the last attempt");

// --- A master client that is connected but silent ---

/// How often each client reports its round-trip time during a match.
inline constexpr int PingInterval = 5000;
/// How long the master may be silent during a match, because of a phone call for example. Then another client
/// takes over.
inline constexpr int MasterSilence = 12'000;
static_assert(2 * PingInterval < MasterSilence,
              "a client that only reports its round-trip time is not silent");
static_assert(SilenceLimit < MasterSilence, "a lost master must already have been replaced");
/// How long players wait for the next state of the match, once one has finished, before they leave.
inline constexpr int StalledMatchTimeout = 20'000;
static_assert(MasterSilence < StalledMatchTimeout,
              "a new master must have had a chance before players leave");

// --- Players who have not arrived yet ---

/// No phone takes longer to load a match. A player who is silent for this long is not playing.
inline constexpr int MaxLoadingTime = 60'000;
/// How long places are kept for the friends whom a joining player expects. Those whom the room's creator
/// expects have no time limit.
inline constexpr int ExpectedFriendsTimeout = 60'000;

}  // namespace Realtime
