#include "tarnwick/main/play/PlayController.h"

#include "engine/runtime/Journal.h"
#include "engine/scene/Scene.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/game/GameMode.h"
#include "tarnwick/main/MainController.h"
#include "tarnwick/main/friends/FriendStatusText.h"
#include "tarnwick/main/friends/PlayerRecordComparer.h"
#include "tarnwick/main/lobby/LobbyFlow.h"
#include "tarnwick/room/RoomOperationErrors.h"
#include "tarnwick/room/RoomService.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::Main::Play {

FIELDS(PlayController, _playButton, _shortProfileController, _friendsScrollView, _inGameText, _medalsButton,
       _originCollectionButton, _matchmakingHelper, _gameModeDialog)

void PlayController::Init() {
    TabController::Init();
    _playButton->Clicked().Add(_gameModeDialog.Get(), &GameModeDialog::Show);
    _inGameTextFormat = _inGameText->Text();
    AsyncDialogs::RunCoroutine(MedalsRoutine());

    _gameModeDialog->Hide();
    _gameModeDialog->SetChosenHandler({this, &PlayController::FindMatch});
    _originCollectionButton->Clicked().Add([] { MainController::GetInstance()->OpenShop(); });
}

void PlayController::OnOpen() {
    _gameModeDialog->Hide();  // a banner may have led the player away from it
    _playButton->GetObject()->SetActive(true);
    _shortProfileController->GetObject()->SetActive(true);
    Skerrow::Instance()->FriendChanged().Add(this, &PlayController::OnFriendChanged);
    ShowLocalProfile();
    Reload();
}

void PlayController::OnClose() {
    if (Skerrow::Instance())
        Skerrow::Instance()->FriendChanged().Remove(this, &PlayController::OnFriendChanged);
}

void PlayController::ShowLocalProfile() {
    _shortProfileController->Show(Skerrow::Instance()->GetLocalPlayer(), nullptr);
}

// --- Friends ---

void PlayController::OnFriendChanged(const Skerrow::UserRef&) {
    _isOutdated = true;
}

void PlayController::EachFrame() {
    // An update would close a friend's menu, and the player could not choose anything while friends come and
    // go.
    if (_isOutdated && !_friendsScrollView->PlayerOfMenu()) Reload();
}

void PlayController::Reload() {
    _isOutdated = false;
    Skerrow::Users friends = Skerrow::Instance()->GetFriends();
    Friends::PlayerRecordComparer::SortDescending(friends);
    _inGameText->SetText(FriendStatusText::Counter(_inGameTextFormat, friends));
    _friendsScrollView->SetItemsKeepPosition(std::move(friends));
}

// --- Medals ---

Routine PlayController::MedalsRoutine() {
    const auto loading = Scene::LoadAdditive(SectionNames::Medals);
    co_yield Wait::Frame();
    if (!loading->IsDone()) co_yield loading;
    _medalsController =
        ComponentExtensions::GetRequiredComponentInScene<Inventory::MedalsController>(SectionNames::Medals);
    _medalsController->Init();
    const Ref<SceneObject> menu = UiUtils::FindCanvas(GetTransform())->GetObject();
    _medalsController->AddOpenedChangedHandler(
        {this, [this, menu](bool isOpen) {
             Scene::SetActive((isOpen ? _medalsController->GetObject() : menu)->GetScene());
             menu->SetActive(!isOpen);
         }});
    _medalsButton->Clicked().Add([] {
        Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(), LocalizationTerms::Common::Text6());
    });
}

// --- The way into a match ---

void PlayController::FindMatch(const std::string& mode) {
    Detach(TryFindMatch(mode));
}

Task<> PlayController::TryFindMatch(std::string mode) {
    const Ref<PlayController> self(this);
    std::optional<std::string> why = LocalizationTerms::MatchErrors::NoneFound();
    try {
        co_await SearchRoomAsync(mode);
        co_return;
    } catch (const OperationCancelledError&) {
        co_return;  // the player knows
    } catch (const Room::RoomVersionException&) {
        why = LocalizationTerms::MatchErrors::OtherVersion();
    } catch (const Room::RoomOperationException& failure) {
        Journal::Info(failure.Message());  // a lost connection is not a bug
    } catch (const std::exception&) {
        Log::Of<PlayController>().Error(std::current_exception());
    }
    if (!self) co_return;
    // If the match could not begin, the player is still in its room, and the search is still shown.
    if (RoomService::Client().InRoom()) co_await _matchmakingHelper->LeaveRoom();
    Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(), why);
}

Task<> PlayController::SearchRoomAsync(std::string mode) {
    const Ref<PlayController> self(this);
    const auto filter = std::make_shared<RoomSearchFilter>(Game::GameModes::Load(mode));
    filter->SetFirstFlag(true);
    filter->SetLocalPlayer();
    filter->SetFlag(RoomClient::FlagForPlayTime(0));
    CancellationSource cancellation;  // the search view's button works until the match loads
    co_await _matchmakingHelper->Search(filter, cancellation);
    try {
        co_await Lobby::LobbyFlow::RunMenuFlow(cancellation.Token());
        co_return;
    } catch (const OperationCancelledError&) {
        // The search is still shown.
    }
    if (self) co_await _matchmakingHelper->LeaveRoom();
}

}  // namespace Vornhelm::Tarnwick::Main::Play
