#pragma once

#include "engine/text/Localization.h"

namespace Vornhelm::Tarnwick {

/// Texts that players see, by category, in the current language: `LocalizationTerms::Common::Ok()`. They
/// are in assets/texts/, and several are formats for the caller to fill. A text that the language lacks is
/// returned in English; if English lacks it as well, the result is nullopt.
class LocalizationTerms {
  public:
    using Text = std::optional<std::string>;

    static Text Get(const std::string& term, bool fixForRtl = true, int maxLineLengthForRtl = 0,
                    bool ignoreRtlNumbers = true, bool applyParameters = false,
                    const Engine::Ref<Engine::SceneObject>& localParametersRoot = nullptr,
                    const std::optional<std::string>& overrideLanguage = std::nullopt) {
        return Engine::Localization::Find(term, fixForRtl, maxLineLengthForRtl, ignoreRtlNumbers,
                                          applyParameters, localParametersRoot, overrideLanguage);
    }

    struct Language {
        /// The decimal separator.
        static Text Point() { return Get("Language.Point"); }
    };
    struct Match {
        static Text Text1() { return Get("Match.Text1"); }  // Plant the bomb at a bomb site
        static Text Text2() { return Get("Match.Text2"); }  // Dropped: {0}
        static Text Text3() { return Get("Match.Text3"); }  // Picked up: {0}
        static Text Text4() { return Get("Match.Text4"); }  // The bomb is planted. {0} seconds to detonation.
    };
    struct ArmsRace {
        static Text Text1() { return Get("ArmsRace.Text1"); }  // Last weapon!
        static Text Text2() { return Get("ArmsRace.Text2"); }  // You took down the leader!
    };
    struct Account {
        static Text Text1() { return Get("Account.Text1"); }  // Signing in…
        static Text Text2() { return Get("Account.Text2"); }  // Sign-in has already been tried. Restart the…
        static Text Text3() { return Get("Account.Text3"); }  // Game Center refused the sign-in
        static Text Text4() { return Get("Account.Text4"); }  // Could not sign in with this account. Choose…
        static Text Text5() { return Get("Account.Text5"); }  // The server is down for maintenance. Try…
        static Text Text7() { return Get("Account.Text7"); }  // Sign-in was cancelled
    };
    struct Common {
        static Text ErrorTitle() { return Get("Common.ErrorTitle"); }
        static Text Ok() { return Get("Common.Ok"); }
        static Text PleaseWait() { return Get("Common.PleaseWait"); }
        static Text Text1() { return Get("Common.Text1"); }    // Are you sure?
        static Text Text2() { return Get("Common.Text2"); }    // Connection failed
        static Text Text3() { return Get("Common.Text3"); }    // Attention
        static Text Text4() { return Get("Common.Text4"); }    // Loading…
        static Text Text5() { return Get("Common.Text5"); }    // Saving your profile
        static Text Text6() { return Get("Common.Text6"); }    // Not available yet
        static Text Text7() { return Get("Common.Text7"); }    // You have unsaved changes
        static Text Text8() { return Get("Common.Text8"); }    // You need the latest version of the game…
        static Text Text9() { return Get("Common.Text9"); }    // Region
        static Text Text10() { return Get("Common.Text10"); }  // Save
        static Text Text11() { return Get("Common.Text11"); }  // Double tap
        static Text Cancel() { return Get("Common.Cancel"); }
        static Text Text13() { return Get("Common.Text13"); }  // Button
        static Text Text14() { return Get("Common.Text14"); }  // Selected
        static Text Text15() { return Get("Common.Text15"); }  // Don't save
        static Text Text16() { return Get("Common.Text16"); }  // You
        static Text EmptyList() { return Get("Common.EmptyList"); }
    };
    struct ControlSettings {
        static Text Text1() { return Get("ControlSettings.Text1"); }  // Free touch
        static Text Text2() { return Get("ControlSettings.Text2"); }  // Floating
        static Text Text3() { return Get("ControlSettings.Text3"); }  // Fixed
        static Text Text4() { return Get("ControlSettings.Text4"); }  // Controls
    };
    struct Category3 {
        static Text January() { return Get("Category3.January"); }
        static Text February() { return Get("Category3.February"); }
        static Text March() { return Get("Category3.March"); }
        static Text April() { return Get("Category3.April"); }
        static Text May() { return Get("Category3.May"); }
        static Text June() { return Get("Category3.June"); }
        static Text July() { return Get("Category3.July"); }
        static Text August() { return Get("Category3.August"); }
        static Text September() { return Get("Category3.September"); }
        static Text October() { return Get("Category3.October"); }
        static Text November() { return Get("Category3.November"); }
        static Text December() { return Get("Category3.December"); }
        static Text Today() { return Get("Category3.Today"); }
        static Text Yesterday() { return Get("Category3.Yesterday"); }
    };
    struct Category4 {
        static Text Text1() { return Get("Category4.Text1"); }  // Best player: {0}
    };
    struct Defuse {
        static Text Text1() { return Get("Defuse.Text1"); }  // {0}: most kills
        static Text Text2() { return Get("Defuse.Text2"); }  // {0} planted the bomb
        static Text Text3() { return Get("Defuse.Text3"); }  // {0} defused the bomb
        static Text NextRound() { return Get("Defuse.NextRound"); }
    };
    struct Bomb {
        static Text Text1() { return Get("Bomb.Text1"); }  // Defusing
        static Text Text2() { return Get("Bomb.Text2"); }  // Planting
    };
    struct Service {
        static Text WaitTitle() { return Get("Service.WaitTitle"); }
        static Text Text1() { return Get("Service.Text1"); }  // Check your connection, then press OK to try…
        static Text Text2() { return Get("Service.Text2"); }  // Connection lost
        static Text Text3() { return Get("Service.Text3"); }  // Next match starts in
        static Text Text4() { return Get("Service.Text4"); }  // Connecting…
        static Text Text5() { return Get("Service.Text5"); }  // Reconnecting…
        static Text Text6() { return Get("Service.Text6"); }  // Sign-in failed
        static Text Text7() { return Get("Service.Text7"); }  // Leave the match?
        static Text OperationFailed() { return Get("Service.OperationFailed"); }
        /// Why the service's certificate is not accepted.
        static Text WrongTime() { return Get("Service.WrongTime"); }
        static Text Distrusted() { return Get("Service.Distrusted"); }
        /// The texts for the service's notices and alerts, by their numbers in ServiceProtocol.
        static Text Notice(int number) { return Get("Service.Notice" + std::to_string(number)); }
        static Text Alert(int number) { return Get("Service.Alert" + std::to_string(number)); }
    };
    struct Friends {
        static Text Text1() { return Get("Friends.Text1"); }    // Message
        static Text Text2() { return Get("Friends.Text2"); }    // Add friend
        static Text Text3() { return Get("Friends.Text3"); }    // Block
        static Text Text4() { return Get("Friends.Text4"); }    // Join
        static Text Text5() { return Get("Friends.Text5"); }    // Remove friend
        static Text Text6() { return Get("Friends.Text6"); }    // Ignore
        static Text Text7() { return Get("Friends.Text7"); }    // Withdraw invitation
        static Text Text8() { return Get("Friends.Text8"); }    // Withdraw request
        static Text Text9() { return Get("Friends.Text9"); }    // Unblock
        static Text Text10() { return Get("Friends.Text10"); }  // Invite to lobby
        static Text Text11() { return Get("Friends.Text11"); }  // Remove from lobby
    };
    struct Messages {
        static Text Text1() { return Get("Messages.Text1"); }  // This player does not accept messages or…
        static Text Text2() { return Get("Messages.Text2"); }  // Remove this player from your friends?
    };
    struct Category9 {
        static Text Text1() { return Get("Category9.Text1"); }  // You could not join the match. Try again.
        static Text Text2() { return Get("Category9.Text2"); }  // The match could not be rejoined
    };
    struct Category10 {
        static Text Text1() { return Get("Category10.Text1"); }  // {0} left
        static Text Text2() { return Get("Category10.Text2"); }  // {0} joined the Guards
        static Text Text3() { return Get("Category10.Text3"); }  // {0} joined the Raiders
        static Text Text4() { return Get("Category10.Text4"); }  // {0} joined the match
    };
    struct Chat {
        static Text Text1() { return Get("Chat.Text1"); }  // Unmute
        static Text Text2() { return Get("Chat.Text2"); }  // Mute
    };
    struct GameSettings {
        static Text Text1() { return Get("GameSettings.Text1"); }  // Standard
        static Text Text2() { return Get("GameSettings.Text2"); }  // Wide
        static Text Text3() { return Get("GameSettings.Text3"); }  // Sign out ({0})
    };
    struct MatchHud {
        static Text Text1() { return Get("MatchHud.Text1"); }  // Waiting for players
        static Text Text2() { return Get("MatchHud.Text2"); }  // Warm-up
        static Text Text3() { return Get("MatchHud.Text3"); }  // Match starts in
    };
    struct Category14 {
        static Text Text1() { return Get("Category14.Text1"); }  // Damage
        static Text Text2() { return Get("Category14.Text2"); }  // Fire rate
        static Text Text3() { return Get("Category14.Text3"); }  // Recoil control
        static Text Text4() { return Get("Category14.Text4"); }  // Accurate range
        static Text Text5() { return Get("Category14.Text5"); }  // Mobility
        static Text Text6() { return Get("Category14.Text6"); }  // Armour penetration
        static Text Text7() { return Get("Category14.Text7"); }  // Wall penetration
    };
    struct Inventory {
        static Text Text1() { return Get("Inventory.Text1"); }    // Buy
        static Text Text2() { return Get("Inventory.Text2"); }    // Open
        static Text Text3() { return Get("Inventory.Text3"); }    // You need {0} more
        static Text Text4() { return Get("Inventory.Text4"); }    // Items: {0}
        static Text Text5() { return Get("Inventory.Text5"); }    // Inspect
        static Text Text6() { return Get("Inventory.Text6"); }    // Could not craft
        static Text Text7() { return Get("Inventory.Text7"); }    // Could not open
        static Text Text8() { return Get("Inventory.Text8"); }    // Open
        static Text Text9() { return Get("Inventory.Text9"); }    // Craft
        static Text Text10() { return Get("Inventory.Text10"); }  // Equip
        static Text Text11() { return Get("Inventory.Text11"); }  // Unequip
    };
    struct Session {
        static Text Text1() { return Get("Session.Text1"); }  // Getting ready…
        static Text Text2() { return Get("Session.Text2"); }  // Loading…
    };
    struct Category17 {
        static Text Text1() { return Get("Category17.Text1"); }  // Experience earned: {0}
    };
    struct Lobby {
        static Text Text1() { return Get("Lobby.Text1"); }  // Could not join
        static Text Text2() { return Get("Lobby.Text2"); }  // Private
        static Text Text3() { return Get("Lobby.Text3"); }  // Any map
        static Text Text4() { return Get("Lobby.Text4"); }  // Friends only
        static Text Text5() { return Get("Lobby.Text5"); }  // Public
        static Text Text6() { return Get("Lobby.Text6"); }  // This lobby no longer exists
        static Text Text7() { return Get("Lobby.Text7"); }  // This lobby is full
        static Text Text8() { return Get("Lobby.Text8"); }  // This lobby is not open to you
        static Text Text9() { return Get("Lobby.Text9"); }  // You are already in a lobby. Leave it and join…
        static Text Text10() { return Get("Lobby.Text10"); }  // Change lobby
        static Text Text11() { return Get("Lobby.Text11"); }  // Joining the lobby
        static Text Text12() { return Get("Lobby.Text12"); }  // This match is not open to you
        static Text Text13() { return Get("Lobby.Text13"); }  // This match is full
        static Text Text14() { return Get("Lobby.Text14"); }  // Joining the match
        static Text Text15() { return Get("Lobby.Text15"); }  // Invite your friends to this lobby. The…
        static Text Text16() { return Get("Lobby.Text16"); }  // Leave lobby
        static Text Text17() { return Get("Lobby.Text17"); }  // The search has ended
        static Text Text18() { return Get("Lobby.Text18"); }  // The search has started
        static Text Text19() { return Get("Lobby.Text19"); }  // {0} joined the lobby
        static Text Text20() { return Get("Lobby.Text20"); }  // {0} left the lobby
        static Text Text21() { return Get("Lobby.Text21"); }  // {0} now leads the lobby
        static Text Text22() { return Get("Lobby.Text22"); }  // Creating a lobby
        static Text Playing() { return Get("Lobby.Playing"); }
        static Text Text23() { return Get("Lobby.Text23"); }  // Mode changed: {0}
        static Text Text24() { return Get("Lobby.Text24"); }  // Leave this lobby?
        static Text Text25() { return Get("Lobby.Text25"); }  // Maps changed: {0}
        static Text Text26() { return Get("Lobby.Text26"); }  // Access changed: {0}
        static Text Text27() { return Get("Lobby.Text27"); }  // You were removed from the lobby
    };
    struct Medals {
        static Text Text1() { return Get("Medals.Text1"); }  // Get this medal?
        static Text Text2() { return Get("Medals.Text2"); }  // Get the {0} medal first
    };
    struct MatchStates {
        static Text Text1() { return Get("MatchStates.Text1"); }  // Next map: {0}
        static Text Text2() { return Get("MatchStates.Text2"); }  // Vote for the next map
    };
    struct Notifications {
        static Text Text1() { return Get("Notifications.Text1"); }  // Invited you to a lobby
        static Text Text2() { return Get("Notifications.Text2"); }  // Wants to be your friend
    };
    struct MatchErrors {
        static Text NoRoom() { return Get("MatchErrors.NoRoom"); }
        static Text ReconnectFailed() { return Get("MatchErrors.ReconnectFailed"); }
        static Text PlaceGone() { return Get("MatchErrors.PlaceGone"); }
        static Text NoneFound() { return Get("MatchErrors.NoneFound"); }
        static Text Silent() { return Get("MatchErrors.Silent"); }
        static Text RewardsFollow() { return Get("MatchErrors.RewardsFollow"); }
        static Text Over() { return Get("MatchErrors.Over"); }
        static Text OtherVersion() { return Get("MatchErrors.OtherVersion"); }
    };
    struct MatchMenu {
        static Text Text1() { return Get("MatchMenu.Text1"); }  // Resume
        static Text Text2() { return Get("MatchMenu.Text2"); }  // Change team
        static Text Text3() { return Get("MatchMenu.Text3"); }  // Settings
        static Text Text4() { return Get("MatchMenu.Text4"); }  // Leave match
        static Text Text5() { return Get("MatchMenu.Text5"); }  // Pause
    };
    struct Lists {
        static Text Text1() { return Get("Lists.Text1"); }  // Online
        static Text Text2() { return Get("Lists.Text2"); }  // Offline
        static Text Text3() { return Get("Lists.Text3"); }  // Away
        static Text Text4() { return Get("Lists.Text4"); }  // In the menu
        static Text Text5() { return Get("Lists.Text5"); }  // In a lobby
        static Text Text6() { return Get("Lists.Text6"); }  // Playing
    };
    struct Category26 {
        static Text Text1() { return Get("Category26.Text1"); }  // Frankfurt
        static Text Text2() { return Get("Category26.Text2"); }  // Moscow
        static Text Text3() { return Get("Category26.Text3"); }  // New York
        static Text Text4() { return Get("Category26.Text4"); }  // San Francisco
        static Text Text5() { return Get("Category26.Text5"); }  // Miami
        static Text Text6() { return Get("Category26.Text6"); }  // Tokyo
    };
    struct Category27 {
        static Text Text1() { return Get("Category27.Text1"); }  // Not selected
    };
    struct Settings {
        static Text Text1() { return Get("Settings.Text1"); }  // Low
        static Text Text2() { return Get("Settings.Text2"); }  // Very low
        static Text Text3() { return Get("Settings.Text3"); }  // Off
        static Text Text4() { return Get("Settings.Text4"); }  // Medium
        static Text Text5() { return Get("Settings.Text5"); }  // High
        static Text Text6() { return Get("Settings.Text6"); }  // Very high
    };
    struct RoundStates {
        static Text Text1() { return Get("RoundStates.Text1"); }  // Victory
        static Text Text2() { return Get("RoundStates.Text2"); }  // Draw
    };
    struct Deathmatch {
        static Text Text1() { return Get("Deathmatch.Text1"); }  // Time to buy
    };
    struct VideoSettings {
        static Text Text1() { return Get("VideoSettings.Text1"); }  // Resolution
        static Text Text2() { return Get("VideoSettings.Text2"); }  // Models
        static Text Text3() { return Get("VideoSettings.Text3"); }  // Textures
        static Text Text4() { return Get("VideoSettings.Text4"); }  // Effects
        static Text Text5() { return Get("VideoSettings.Text5"); }  // Materials
        static Text Text6() { return Get("VideoSettings.Text6"); }  // Video
    };
    struct Category36 {
        static Text Text1() { return Get("Category36.Text1"); }  // Searching for a match
    };
    struct Category37 {
        static Text Text1() { return Get("Category37.Text1"); }  // Pistols
        static Text Text2() { return Get("Category37.Text2"); }  // Heavy
        static Text Text3() { return Get("Category37.Text3"); }  // Rifles
        static Text Text4() { return Get("Category37.Text4"); }  // Grenades
        static Text Smg() { return Get("Category37.Smg"); }
    };
    struct Welcome {
        static Text EnterBoth() { return Get("Welcome.EnterBoth"); }
        static Text Unreadable() { return Get("Welcome.Unreadable"); }
        static Text NewAccount() { return Get("Welcome.NewAccount"); }
        static Text MakeAccount() { return Get("Welcome.MakeAccount"); }
    };
    struct Winners {
        static Text Text1() { return Get("Winners.Text1"); }  // Best players
        static Text Text2() { return Get("Winners.Text2"); }  // The Guards win
        static Text Text3() { return Get("Winners.Text3"); }  // The Raiders win
    };
};

}  // namespace Vornhelm::Tarnwick
