#include "tarnwick/game/MessagesSupport.h"

#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/ResourceLoader.h"
#include "tarnwick/core/ScenePrefab.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/MatchEventArgs.h"
#include "tarnwick/game/ui/GameLogsView.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/MessagesButton.h"
#include "tarnwick/game/ui/PauseButton.h"
#include "tarnwick/game/ui/PauseView.h"
#include "tarnwick/game/ui/chat/ChatMessagesView.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/main/messages/MessagesController.h"
#include "tarnwick/main/messages/PartyInvites.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(MessagesSupport)

using Main::Messages::MessagesController;

void MessagesSupport::WhenCreated() {
    GameController::Instance()->MatchStarted().AddListener(
        {this, [this](const MatchStartedArgs&) { StartRoutine(SetupRoutine()); }});
}

Routine MessagesSupport::SetupRoutine() {
    const Ref<Canvas> canvas = Copy(ResourceLoader::Load<Canvas>("UI/MessagesCanvas"));
    const Ref<ScenePrefab> screens = ScenePrefab::Instance();
    co_yield screens->LoadRoutine<MessagesController>(SectionNames::Messages);
    screens->TakeComponent<MessagesController>(canvas->GetTransform(), true)->Init();
    ConnectViews();
    ServiceScreens::SetMenu(this);
}

void MessagesSupport::ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) {
    // Repeated invitations from one player must not fill the match's log.
    if (!Main::Messages::PartyInvites::Add(invite)) return;
    const std::string line = Engine::EmbeddedName(invite->Sender->Name()) + ": " +
                             LocalizationTerms::Notifications::Text1().value_or("");
    const Ref<GameView>& views = GameController::Instance()->GetGameView();
    views->GetView<GameLogsView>()->AddText(line);
    // The results cover the log.
    const auto chat = views->GetView<UI::Final::FinalView>()->GetResultTab<UI::Chat::ChatMessagesView>();
    if (chat->IsShown()) chat->AddNotice(line);
}

void MessagesSupport::ConnectViews() {
    const Ref<GameController> match = GameController::Instance();
    const Ref<MessagesController> messages = MessagesController::Instance();
    const auto pauseButton = match->GetGameView()->GetView<PauseButton>();
    const auto pauseView = match->GetGameView()->GetView<PauseView>();
    const auto badge = ComponentExtensions::GetRequiredComponent<MessagesPauseButton>(pauseButton);
    const auto button = pauseView->GetObject()->FindInDescendants<MessagesButton>(true);
    button->Show();

    const auto showUnread = [=] {
        badge->SetUnreadCount(messages->BadgeCount());
        button->SetUnreadCount(messages->BadgeCount());
    };
    showUnread();
    messages->BadgeCountChanged().Add({this, showUnread});
    button->SetClickHandler({this, [=] {
                                 pauseView->Hide();
                                 messages->Open();
                             }});
    messages->AddOpenedChangedHandler(match->CreateInputLockHandler(messages));
    messages->AddOpenedChangedHandler({this, [=](bool isOpen) { pauseButton->SetShown(!isOpen); }});
}

}  // namespace Vornhelm::Tarnwick::Game
