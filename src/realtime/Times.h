#pragma once

/// The times of a match that depend on each other, in ms: who waits for whom, and how long.
namespace Realtime {

// --- A connection ---

/// Either side says so often that it is there.
inline constexpr int KeepAliveInterval = 1000;
/// Without a sign of life for this long, either side counts the other as lost.
inline constexpr int SilenceLimit = 8000;
/// A request without an answer for this long means a broken connection.
inline constexpr int AnswerLimit = 5000;

// --- A player who has lost his connection ---

/// So long he tries to come back into his match.
inline constexpr int ReturnLimit = 20'000;
/// So long his place is kept.
inline constexpr int PlaceLimit = 25'000;
static_assert(ReturnLimit + AnswerLimit <= PlaceLimit, "his last attempt still has to find his place");
/// Meanwhile he may come anew, after a crash, and is refused. He asks again at once, so this takes a moment.
inline constexpr int RefusalPause = 1000;
inline constexpr int MostRefusals = 35;
static_assert(MostRefusals * RefusalPause > SilenceLimit + PlaceLimit, "in the end his former place is free");

// --- A master client who says nothing, though he is connected ---

/// Once it has loaded the match, a game tells its ping so often.
inline constexpr int PingInterval = 5000;
/// So long he may be silent in a match that goes on: his phone may ring. Then somebody else leads it.
inline constexpr int MasterSilence = 12'000;
static_assert(2 * PingInterval < MasterSilence, "who has nothing else to say is not silent");
static_assert(SilenceLimit < MasterSilence, "who is lost has been replaced already");
/// So long players wait for the next state of their match. Then they look for another match.
inline constexpr int MasterPatience = 20'000;
static_assert(MasterSilence < MasterPatience, "before they go, somebody else has to have had his chance");

// --- Those who have not come yet ---

/// No phone needs longer to load a match. Whoever is silent for so long does not play.
inline constexpr int LongestLoading = 60'000;
/// So long places are kept for friends who have been named.
inline constexpr int FriendsLimit = 60'000;

}  // namespace Realtime
