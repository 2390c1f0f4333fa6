#pragma once

#include "engine/text/Localization.h"

namespace Vornhelm::Tarnwick {

/// The texts that players see, by category, in the language of the moment: `LocalizationTerms::Common::Ok()`.
/// They stand in assets/texts/; several are formats that the caller fills. None when a language lacks one.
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

    struct Match {
        static Text Text1() { return Get("Match.Text1"); }
        static Text Text2() { return Get("Match.Text2"); }
        static Text Text3() { return Get("Match.Text3"); }
        static Text Text4() { return Get("Match.Text4"); }
    };
    struct ArmsRace {
        static Text Text1() { return Get("ArmsRace.Text1"); }
        static Text Text2() { return Get("ArmsRace.Text2"); }
    };
    struct Account {
        static Text Text1() { return Get("Account.Text1"); }
        static Text Text2() { return Get("Account.Text2"); }
        static Text Text3() { return Get("Account.Text3"); }
        static Text Text4() { return Get("Account.Text4"); }
        static Text Text5() { return Get("Account.Text5"); }
        static Text Text7() { return Get("Account.Text7"); }
    };
    struct Common {
        static Text ErrorTitle() { return Get("Common.ErrorTitle"); }
        static Text Ok() { return Get("Common.Ok"); }
        static Text PleaseWait() { return Get("Common.PleaseWait"); }
        static Text Text1() { return Get("Common.Text1"); }
        static Text Text2() { return Get("Common.Text2"); }
        static Text Text3() { return Get("Common.Text3"); }
        static Text Text4() { return Get("Common.Text4"); }
        static Text Text5() { return Get("Common.Text5"); }
        static Text Text6() { return Get("Common.Text6"); }
        static Text Text7() { return Get("Common.Text7"); }
        static Text Text8() { return Get("Common.Text8"); }
        static Text Text9() { return Get("Common.Text9"); }
        static Text Text10() { return Get("Common.Text10"); }
        static Text Text11() { return Get("Common.Text11"); }
        static Text Cancel() { return Get("Common.Cancel"); }
        static Text Text13() { return Get("Common.Text13"); }
        static Text Text14() { return Get("Common.Text14"); }
        static Text Text15() { return Get("Common.Text15"); }
        static Text Text16() { return Get("Common.Text16"); }
        static Text EmptyList() { return Get("Common.EmptyList"); }
    };
    struct ControlSettings {
        static Text Text1() { return Get("ControlSettings.Text1"); }
        static Text Text2() { return Get("ControlSettings.Text2"); }
        static Text Text3() { return Get("ControlSettings.Text3"); }
        static Text Text4() { return Get("ControlSettings.Text4"); }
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
        static Text Text1() { return Get("Category4.Text1"); }
    };
    struct Defuse {
        static Text Text1() { return Get("Defuse.Text1"); }
        static Text Text2() { return Get("Defuse.Text2"); }
        static Text Text3() { return Get("Defuse.Text3"); }
    };
    struct Bomb {
        static Text Text1() { return Get("Bomb.Text1"); }
        static Text Text2() { return Get("Bomb.Text2"); }
    };
    struct Service {
        static Text WaitTitle() { return Get("Service.WaitTitle"); }
        static Text Text1() { return Get("Service.Text1"); }
        static Text Text2() { return Get("Service.Text2"); }
        static Text Text3() { return Get("Service.Text3"); }
        static Text Text4() { return Get("Service.Text4"); }
        static Text Text5() { return Get("Service.Text5"); }
        static Text Text6() { return Get("Service.Text6"); }
        static Text Text7() { return Get("Service.Text7"); }
        static Text OperationFailed() { return Get("Service.OperationFailed"); }
        /// What the service has refused, and why it does not serve this game, by its numbers.
        static Text Notice(int number) { return Get("Service.Notice" + std::to_string(number)); }
        static Text Alert(int number) { return Get("Service.Alert" + std::to_string(number)); }
    };
    struct Friends {
        static Text Text1() { return Get("Friends.Text1"); }
        static Text Text2() { return Get("Friends.Text2"); }
        static Text Text3() { return Get("Friends.Text3"); }
        static Text Text4() { return Get("Friends.Text4"); }
        static Text Text5() { return Get("Friends.Text5"); }
        static Text Text6() { return Get("Friends.Text6"); }
        static Text Text7() { return Get("Friends.Text7"); }
        static Text Text8() { return Get("Friends.Text8"); }
        static Text Text9() { return Get("Friends.Text9"); }
        static Text Text10() { return Get("Friends.Text10"); }
        static Text Text11() { return Get("Friends.Text11"); }
    };
    struct Messages {
        static Text Text1() { return Get("Messages.Text1"); }
        static Text Text2() { return Get("Messages.Text2"); }
    };
    struct Category9 {
        static Text Text1() { return Get("Category9.Text1"); }
        static Text Text2() { return Get("Category9.Text2"); }
    };
    struct Category10 {
        static Text Text1() { return Get("Category10.Text1"); }
        static Text Text2() { return Get("Category10.Text2"); }
        static Text Text3() { return Get("Category10.Text3"); }
        static Text Text4() { return Get("Category10.Text4"); }
    };
    struct Category11 {
        static Text Text1() { return Get("Category11.Text1"); }
        static Text Text2() { return Get("Category11.Text2"); }
        static Text Text3() { return Get("Category11.Text3"); }
    };
    struct Chat {
        static Text Text1() { return Get("Chat.Text1"); }
        static Text Text2() { return Get("Chat.Text2"); }
    };
    struct GameSettings {
        static Text Text1() { return Get("GameSettings.Text1"); }
        static Text Text2() { return Get("GameSettings.Text2"); }
        static Text Text3() { return Get("GameSettings.Text3"); }
    };
    struct MatchHud {
        static Text Text1() { return Get("MatchHud.Text1"); }
        static Text Text2() { return Get("MatchHud.Text2"); }
        static Text Text3() { return Get("MatchHud.Text3"); }
    };
    struct Category14 {
        static Text Text1() { return Get("Category14.Text1"); }
        static Text Text2() { return Get("Category14.Text2"); }
        static Text Text3() { return Get("Category14.Text3"); }
        static Text Text4() { return Get("Category14.Text4"); }
        static Text Text5() { return Get("Category14.Text5"); }
        static Text Text6() { return Get("Category14.Text6"); }
        static Text Text7() { return Get("Category14.Text7"); }
    };
    struct Inventory {
        static Text Text1() { return Get("Inventory.Text1"); }
        static Text Text2() { return Get("Inventory.Text2"); }
        static Text Text3() { return Get("Inventory.Text3"); }
        static Text Text4() { return Get("Inventory.Text4"); }
        static Text Text5() { return Get("Inventory.Text5"); }
        static Text Text6() { return Get("Inventory.Text6"); }
        static Text Text7() { return Get("Inventory.Text7"); }
        static Text Text8() { return Get("Inventory.Text8"); }
        static Text Text9() { return Get("Inventory.Text9"); }
        static Text Text10() { return Get("Inventory.Text10"); }
        static Text Text11() { return Get("Inventory.Text11"); }
    };
    struct Session {
        static Text Text1() { return Get("Session.Text1"); }
        static Text Text2() { return Get("Session.Text2"); }
    };
    struct Category17 {
        static Text Text1() { return Get("Category17.Text1"); }
    };
    struct Lobby {
        static Text Text1() { return Get("Lobby.Text1"); }
        static Text Text2() { return Get("Lobby.Text2"); }
        static Text Text3() { return Get("Lobby.Text3"); }
        static Text Text4() { return Get("Lobby.Text4"); }
        static Text Text5() { return Get("Lobby.Text5"); }
        static Text Text6() { return Get("Lobby.Text6"); }
        static Text Text7() { return Get("Lobby.Text7"); }
        static Text Text8() { return Get("Lobby.Text8"); }
        static Text Text9() { return Get("Lobby.Text9"); }
        static Text Text10() { return Get("Lobby.Text10"); }
        static Text Text11() { return Get("Lobby.Text11"); }
        static Text Text12() { return Get("Lobby.Text12"); }
        static Text Text13() { return Get("Lobby.Text13"); }
        static Text Text14() { return Get("Lobby.Text14"); }
        static Text Text15() { return Get("Lobby.Text15"); }
        static Text Text16() { return Get("Lobby.Text16"); }
        static Text Text17() { return Get("Lobby.Text17"); }
        static Text Text18() { return Get("Lobby.Text18"); }
        static Text Text19() { return Get("Lobby.Text19"); }
        static Text Text20() { return Get("Lobby.Text20"); }
        static Text Text21() { return Get("Lobby.Text21"); }
        static Text Text22() { return Get("Lobby.Text22"); }
        static Text Playing() { return Get("Lobby.Playing"); }
        static Text Text23() { return Get("Lobby.Text23"); }
        static Text Text24() { return Get("Lobby.Text24"); }
        static Text Text25() { return Get("Lobby.Text25"); }
        static Text Text26() { return Get("Lobby.Text26"); }
        static Text Text27() { return Get("Lobby.Text27"); }
    };
    struct Medals {
        static Text Text1() { return Get("Medals.Text1"); }
        static Text Text2() { return Get("Medals.Text2"); }
    };
    struct MatchStates {
        static Text Text1() { return Get("MatchStates.Text1"); }
        static Text Text2() { return Get("MatchStates.Text2"); }
    };
    struct Notifications {
        static Text Text1() { return Get("Notifications.Text1"); }
        static Text Text2() { return Get("Notifications.Text2"); }
    };
    struct MatchErrors {
        static Text NoRoom() { return Get("MatchErrors.NoRoom"); }
        static Text ReconnectFailed() { return Get("MatchErrors.ReconnectFailed"); }
        static Text NoneFound() { return Get("MatchErrors.NoneFound"); }
    };
    struct MatchMenu {
        static Text Text1() { return Get("MatchMenu.Text1"); }
        static Text Text2() { return Get("MatchMenu.Text2"); }
        static Text Text3() { return Get("MatchMenu.Text3"); }
        static Text Text4() { return Get("MatchMenu.Text4"); }
        static Text Text5() { return Get("MatchMenu.Text5"); }
    };
    struct Lists {
        static Text Text1() { return Get("Lists.Text1"); }
        static Text Text2() { return Get("Lists.Text2"); }
        static Text Text3() { return Get("Lists.Text3"); }
        static Text Text4() { return Get("Lists.Text4"); }
        static Text Text5() { return Get("Lists.Text5"); }
        static Text Text6() { return Get("Lists.Text6"); }
    };
    struct Category26 {
        static Text Text1() { return Get("Category26.Text1"); }
        static Text Text2() { return Get("Category26.Text2"); }
        static Text Text3() { return Get("Category26.Text3"); }
        static Text Text4() { return Get("Category26.Text4"); }
        static Text Text5() { return Get("Category26.Text5"); }
        static Text Text6() { return Get("Category26.Text6"); }
    };
    struct Category27 {
        static Text Text1() { return Get("Category27.Text1"); }
    };
    struct Settings {
        static Text Text1() { return Get("Settings.Text1"); }
        static Text Text2() { return Get("Settings.Text2"); }
        static Text Text3() { return Get("Settings.Text3"); }
        static Text Text4() { return Get("Settings.Text4"); }
        static Text Text5() { return Get("Settings.Text5"); }
        static Text Text6() { return Get("Settings.Text6"); }
    };
    struct RoundStates {
        static Text Text1() { return Get("RoundStates.Text1"); }
        static Text Text2() { return Get("RoundStates.Text2"); }
    };
    struct Deathmatch {
        static Text Text1() { return Get("Deathmatch.Text1"); }
    };
    struct VideoSettings {
        static Text Text1() { return Get("VideoSettings.Text1"); }
        static Text Text2() { return Get("VideoSettings.Text2"); }
        static Text Text3() { return Get("VideoSettings.Text3"); }
        static Text Text4() { return Get("VideoSettings.Text4"); }
        static Text Text5() { return Get("VideoSettings.Text5"); }
        static Text Text6() { return Get("VideoSettings.Text6"); }
    };
    struct Category36 {
        static Text Text1() { return Get("Category36.Text1"); }
    };
    struct Category37 {
        static Text Text1() { return Get("Category37.Text1"); }
        static Text Text2() { return Get("Category37.Text2"); }
        static Text Text3() { return Get("Category37.Text3"); }
        static Text Text4() { return Get("Category37.Text4"); }
        static Text Smg() { return Get("Category37.Smg"); }
    };
    struct Welcome {
        static Text EnterBoth() { return Get("Welcome.EnterBoth"); }
        static Text Unreadable() { return Get("Welcome.Unreadable"); }
        static Text NewAccount() { return Get("Welcome.NewAccount"); }
        static Text MakeAccount() { return Get("Welcome.MakeAccount"); }
    };
    struct Winners {
        static Text Text1() { return Get("Winners.Text1"); }
        static Text Text2() { return Get("Winners.Text2"); }
        static Text Text3() { return Get("Winners.Text3"); }
    };
};

}  // namespace Vornhelm::Tarnwick
