#include "tarnwick/main/profile/ShortProfileController.h"

#include "tarnwick/backend/rpc/RpcException.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Main::Profile {

namespace Key = ServiceProtocol::Key;
namespace Request = ServiceProtocol::Request;
using Tarnwick::Profile::ProfileManager;
using Terms = LocalizationTerms;

FIELDS(ShortProfileController, _shortProfileView, _nameChangeDialog, _avatarSelectDialog)

void ShortProfileController::WhenCreated() {
    _shortProfileView->SetNameClicked({this, &ShortProfileController::OnNameClicked});
    _shortProfileView->SetAvatarClicked({this, &ShortProfileController::OnAvatarClicked});
    _shortProfileView->SetVeteranMedalRequested({this, [this] { Detach(OnVeteranMedalRequested()); }});
}

void ShortProfileController::Show(const PlayerRef& player, const Store& store) {
    if (!player) throw ArgumentNullError("there is no player to show");
    _player = player;
    _store = store;
    _shortProfileView->Show(player, store, true);
}

// --- Name ---

void ShortProfileController::OnNameClicked() {
    _nameChangeDialog->SetText(Skerrow::Instance()->GetLocalPlayer()->Name());
    _nameChangeDialog->SetOkPressed({this, &ShortProfileController::OnNameEntered});
    _nameChangeDialog->Show();
}

void ShortProfileController::OnNameEntered() {
    Detach(ChangeNameAsync(_nameChangeDialog->Text()));
}

Task<> ShortProfileController::ChangeNameAsync(std::string name) {
    if (name.empty()) co_return;
    co_await ChangeProfile({{Key::Kind, Request::SetName}, {Key::Value, std::move(name)}});
}

// --- Picture ---

void ShortProfileController::OnAvatarClicked() {
    _avatarSelectDialog->Show({this, &ShortProfileController::OnAvatarSelected});
}

void ShortProfileController::OnAvatarSelected(const AssetRef<Texture>& picture) {
    if (picture) Detach(ChangeAvatarAsync(picture->ToJpeg()));
}

Task<> ShortProfileController::ChangeAvatarAsync(Bytes jpeg) {
    if (jpeg.empty()) throw ArgumentNullError("there is no picture to send");
    co_await ChangeProfile({{Key::Kind, Request::SetAvatar}, {Key::Value, ToBase64(jpeg)}});
}

// --- Name and picture ---

Task<> ShortProfileController::ChangeProfile(JsonMap request) {
    const Ref<ShortProfileController> self(this);
    const Ref<Dialog> wait = Dialogs::Create(Terms::Common::PleaseWait(), Terms::Common::Text5(), {});
    try {
        const Task<Json> answer = Skerrow::Instance()->Request(std::move(request));
        co_await AsyncDialogs::ShowWhile(wait, answer);
        if (!self) co_return;
        if (answer.GetResult().IsNull()) throw InvalidOperationError(*Terms::Service::OperationFailed());
        Show(Skerrow::Instance()->GetLocalPlayer(), _store);
    } catch (const RpcSupport::RpcConnectionException&) {
        // The session's own dialog reports this.
    } catch (const std::exception& error) {
        Log::Of<ShortProfileController>().Error(std::current_exception());
        if (self) Dialogs::ShowAlert(Terms::Common::ErrorTitle(), error.what());
    }
}

// --- Veteran medal ---

Task<> ShortProfileController::OnVeteranMedalRequested() {
    const Ref<ShortProfileController> self(this);
    co_await AsyncDialogs::RunWithWaitDialog(ProfileManager::Instance()->GetVeteranMedalAsync());
    if (self) Show(_player, _store);
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
