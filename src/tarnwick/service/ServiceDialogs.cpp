#include "tarnwick/service/ServiceDialogs.h"

#include <map>

#include "engine/runtime/Journal.h"
#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "protocol/players/Texts.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/service/ServiceScreens.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {

namespace {

/// At most one of them is open.
struct LossAlerts {
    Ref<Dialog> service, backend;
};
LossAlerts& Losses() {
    static auto& losses = *new LossAlerts;
    return losses;
}

Ref<Dialog>& MatchEnd() {
    static auto& alert = *new Ref<Dialog>;
    return alert;
}
std::string UpdateText() {
    return Replace(LocalizationTerms::Common::Text8().value_or(""), "{link}", "");
}
void OpenUpdatePage() {
    Guard("opening the page of a newer version",
          [] { Application::OpenAddress("https://tarnwick.example/update"); });
}

/// Otherwise, OK in another dialog might load a scene before the player has read why the match ended.
void KeepMatchEndInFront() {
    if (MatchEnd()) MatchEnd()->GetTransform()->SetAsLastSibling();
}

}  // namespace

void ServiceDialogs::ShowBackendLost(const std::optional<std::string>& title, Engine::Action<> tryAgain) {
    if (Losses().service || Losses().backend) return;
    const auto answer = [tryAgain = std::move(tryAgain)] {
        Losses().backend = nullptr;  // the next attempt may fail before this dialog has gone
        if (tryAgain) tryAgain();
    };
    Losses().backend = Dialogs::ShowAlert(title, LocalizationTerms::Service::Text1(), answer);
    KeepMatchEndInFront();
}

void ServiceDialogs::ShowConnectionLost(const std::optional<std::string>& why) {
    Ref<Dialog>& alert = Losses().service;
    if (alert) return;  // another attempt to connect has failed while this is open
    if (Losses().backend) Losses().backend->Hide();
    alert = Dialogs::ShowAlert(LocalizationTerms::Service::Text2(), why, [] {
        Losses().service = nullptr;  // the next attempt may fail before this dialog has gone
        Scene::Load(SectionNames::Welcome);
    });
    KeepMatchEndInFront();
}

void ServiceDialogs::ShowLobbyLost() {
    Dialogs::ShowAlert(LocalizationTerms::Service::Text2(), LocalizationTerms::Lobby::Text6());
}

void ServiceDialogs::ShowMatchEnd(const std::string& why) {
    // The match only passes on the text, without the action, and may have appended more to it.
    Engine::Action<> action;
    const std::string update = UpdateText();
    if (!update.empty() && why.starts_with(update)) action = &OpenUpdatePage;
    MatchEnd() = Dialogs::ShowAlert(LocalizationTerms::Common::Text3(), why, action);
}

void ServiceDialogs::ShowErrorDialog(std::int32_t kind) {
    using Terms = LocalizationTerms;
    using ServiceProtocol::Alert;
    const auto show = [](const std::string& text, Engine::Action<> action) {
        if (ServiceScreens::LeaveMatch) return ServiceScreens::LeaveMatch(text);
        Dialogs::ShowAlert(Terms::Common::ErrorTitle(), text, std::move(action));
    };
    const auto returnToWelcome = [] { Scene::Load(SectionNames::Welcome); };
    switch (Alert(kind)) {
        case Alert::Maintenance:
            return show(*Terms::Account::Text5(), &Application::Quit);
        case Alert::LoginRefused:
        case Alert::SignedInElsewhere:
        case Alert::TooManyAccounts:
        case Alert::TooManyPasswords:
            return show(*Terms::Service::Alert(kind), returnToWelcome);
        case Alert::UpdateNeeded:
            // The player comes back from the page, perhaps without a newer game.
            return show(UpdateText(), [returnToWelcome] {
                OpenUpdatePage();
                returnToWelcome();
            });
    }
}

void ServiceDialogs::ShowNotice(std::int32_t notice) {
    static auto& shown = *new std::map<std::int32_t, Ref<Dialog>>;
    Ref<Dialog>& alert = shown[notice];
    if (alert) return;  // once is enough, however often the service sends it
    const auto known = LocalizationTerms::Service::Notice(notice);
    alert = Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(),
                               known ? known : LocalizationTerms::Service::OperationFailed());
}

}  // namespace Vornhelm::Tarnwick
