#include "tarnwick/main/MainController.h"

#include "engine/system/Device.h"
#include "tarnwick/account/BrannicManager.h"
#include "tarnwick/backend/client/engine/BrannicEngineApi.h"
#include "tarnwick/core/JsonStore.h"
#include "tarnwick/core/ScenePrefab.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/MatchFiles.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/lobby/LobbyFlow.h"
#include "tarnwick/main/messages/PartyInvites.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/settings/LoaderSettings.h"
#include "tarnwick/settings/VideoSettingsStore.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main {

FIELDS(MainController, _splashScreen, _contentTransform, _sidebar, _lobbyInviteDialog, _notificationView,
       _advertisement)

void MainController::WhenCreated() {
    _splashScreen->Show();
    _instance = this;
}

void MainController::WhenStarted() {
    StartRoutine(StartupRoutine());
}

void MainController::WhenDestroyed() {
    _instance = nullptr;
}

// --- Startup ---

Routine MainController::StartupRoutine() {
    constexpr float pollTime = 0.3f;  // seconds
    _splashScreen->ShowProgress(*LocalizationTerms::Session::Text2());
    co_yield LoadTab(_playController, SectionNames::Play, _contentTransform);
    co_yield LoadTab(_profileController, SectionNames::Profile, _contentTransform);
    co_yield LoadTab(_inventoryController, SectionNames::Inventory, _contentTransform);
    co_yield LoadTab(_clanController, SectionNames::Clan, _contentTransform);
    co_yield LoadTab(_friendsController, SectionNames::Friends, _contentTransform);
    co_yield LoadTab(_settingsController, SectionNames::Settings, GetTransform());
    co_yield LoadTab(_messagesController, SectionNames::Messages, GetTransform());
    Inventory::InventoryManager::InitializeInstance();

    // Both loops may wait forever: the service's own dialogs inform the player, and offer to start over.
    Skerrow::Instance()->Connect();
    while (!Skerrow::Instance()->IsConnected()) co_yield Wait::Seconds(pollTime);
    _splashScreen->ShowProgress(*LocalizationTerms::Session::Text1());
    while (!Skerrow::Instance()->Profile().IsLoaded()) co_yield Wait::Seconds(pollTime);
    FinishStartup();
}

template <class Tab>
Routine MainController::LoadTab(Ref<Tab>& tab, const char* scene, Ref<Transform> parent) {
    co_yield ScenePrefab::Instance()->LoadRoutine<Tab>(scene);
    tab = ScenePrefab::Instance()->TakeComponent<Tab>(parent, false);
}

void MainController::FinishStartup() {
    InitializeServices();
    Device::Current().screen.sleep = Screen::Sleep::SystemDefault;
    SetUpTabs();
    _splashScreen->Hide();
    _isReady = true;
    ServiceScreens::SetMenu(this);
    Game::MatchFiles::FetchFromDisk();
    // Not earlier: if the account is refused, only one of the services should report it.
    BrannicManager::GetInstance()->EnsureSignedIn();
    FollowNotification();
}

void MainController::FollowNotification() {
    const auto payload = Brannic::BrannicEngineApi::TakeLaunchPayload();
    if (!payload) return;
    if (payload->IsKind3()) {  // a message from a friend
        const Skerrow::UserRef sender = Skerrow::Instance()->FindFriend(payload->SecondText);
        if (sender) _messagesController->OpenChatWith(sender);
    } else if (payload->IsKind1()) {  // a friend request
        OpenFriendRequests();
    } else if (payload->IsKind5()) {  // an invitation to a party
        Detach(Lobby::LobbyFlow::JoinLobby(payload->FirstText));
    }
}

void MainController::InitializeServices() {
    Settings::LoaderSettings::Initialize(std::make_shared<LocalJsonStore>());
    Settings::VideoSettingsStore::Instance().RestoreResolution();
    Tarnwick::Profile::ProfileManager::InitializeInstance();
}

void MainController::SetUpTabs() {
    _sidebar->AddPlayTab(_playController);
    _sidebar->AddProfileTab(_profileController);
    _sidebar->AddInventoryTab(_inventoryController);
    _sidebar->AddClanTab(_clanController);
    _sidebar->AddFriendsTab(_friendsController);
    _sidebar->AddSettingsTab(_settingsController);
    _sidebar->AddMessagesTab(_messagesController);
    if (Skerrow::Instance()->IsInLobby()) {
        _sidebar->SelectTab(_friendsController);  // shows the party
    } else {
        _advertisement->Show();
        _sidebar->SelectTab(_playController);
    }
}

// --- Pushed by the service ---

bool MainController::MayShowBanner(const Skerrow::UserRef& player) {
    const bool isFriend = Skerrow::Instance()->IsFriend(player->Id());
    return (isFriend ? _friendLimits[player->Id()].banners : _strangersBanners).Take(SteadyTime());
}

void MainController::ShowMessageNotification(const Brannic::ChatMessageEventArgs& message) {
    using Messages::MessagesController;
    if (_messagesController->IsOpened()) return;
    if (!MayShowBanner(message.Message->Sender)) return;  // the player finds it among the messages
    _notificationView->ShowMessage(message.Message->Sender, message.Message->Text);
    _notificationView->SetClickAction([sender = message.Message->Sender] {
        if (MessagesController::Instance()) MessagesController::Instance()->OpenChatWith(sender);
    });
}

void MainController::ShowFriendRequestNotification(const Skerrow::UserRef& user) {
    if (!MayShowBanner(user)) return;
    _notificationView->ShowFriendRequest(user);
    _notificationView->SetClickAction({this, &MainController::OpenFriendRequests});
}

void MainController::ShowLobbyInvite(const std::shared_ptr<const Brannic::LobbyInvite>& invite) {
    // This way, the player can still answer it later, in the chat with its sender.
    Messages::PartyInvites::Add(invite);
    const bool isFriend = Skerrow::Instance()->IsFriend(invite->Sender->Id());
    if (!isFriend && _lobbyInviteDialog->IsShown()) return;
    // Without a limit, repeated invitations, or strangers taking turns, would keep the player from doing
    // anything else.
    auto& pace = isFriend ? _friendLimits[invite->Sender->Id()].invitations : _strangersInvitations;
    if (pace.Take(SteadyTime())) _lobbyInviteDialog->Show(invite, [] {});
}

// --- Navigation ---

void MainController::OpenFriends() {
    // These cover all tabs, and would hide the page that opens.
    _advertisement->Hide();
    if (_messagesController->IsOpened()) _messagesController->Close();
    if (_settingsController->IsOpened()) _settingsController->AskToClose();
    _sidebar->SelectTab(_friendsController);
}

void MainController::OpenParty() {
    OpenFriends();
    _friendsController->SelectFriendsTab();
}

void MainController::OpenFriendRequests() {
    OpenFriends();
    _friendsController->SelectRequestsTab();
}

void MainController::OpenShop() {
    _sidebar->SelectTab(_inventoryController);
    Inventory::InventoryController::Instance()->OpenShopTab();
}

}  // namespace Vornhelm::Tarnwick::Main
