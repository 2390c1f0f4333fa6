#include "tarnwick/settings/game/GameSettingsController.h"

#include "engine/scene/Scene.h"
#include "engine/system/Application.h"
#include "tarnwick/account/BrannicManager.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/ui/AsyncDialogs.h"

namespace Vornhelm::Tarnwick::Settings::Game {

FIELDS(GameSettingsController, _regionField, _fpsCounterToggle, _fovTypeField, _switchWeaponOnPickupToggle,
       _signOutButton, _facebookButton, _vkButton, _twitterButton)

void GameSettingsController::Init() {
    SettingsTabController::Init();
    _fovTypeField->SetValues({FieldOfViewType::Standard, FieldOfViewType::Increased});
    Watch<RegionRef>(_regionField);
    Watch(_fpsCounterToggle);
    Watch<FieldOfViewType>(_fovTypeField);
    Watch(_switchWeaponOnPickupToggle);
    _signOutButton->SetClickedAction({this, &GameSettingsController::SignOut});
    _facebookButton->Clicked().Add(this, &GameSettingsController::OpenFacebook);
    _vkButton->Clicked().Add(this, &GameSettingsController::OpenVk);
    _twitterButton->Clicked().Add(this, &GameSettingsController::OpenTwitter);
}

void GameSettingsController::ShowSettings() {
    Show(*GameSettingsStore::Instance().Settings());
    ShowSignOut();
}
void GameSettingsController::Revert() {
    Show(GameSettingsStore::CreateDefaults());
}

void GameSettingsController::Show(const GameSettings& settings) {
    _regionField->SetValue(RegionCatalog::FindByCode(settings.RegionCode));
    _fpsCounterToggle->SetOn(settings.FpsCounter);
    _fovTypeField->SetValue(settings.FovType);
    _switchWeaponOnPickupToggle->SetOn(settings.SwitchWeaponOnPickup);
}

Routine GameSettingsController::SaveRoutine() {
    GameSettingsStore& store = GameSettingsStore::Instance();
    const auto settings = store.Settings();
    const RegionRef& region = _regionField->Value();
    settings->RegionCode = region ? region->Code() : "";
    settings->FpsCounter = _fpsCounterToggle->IsOn();
    settings->FovType = _fovTypeField->Value();
    settings->SwitchWeaponOnPickup = _switchWeaponOnPickupToggle->IsOn();
    return store.ApplySettingsRoutine(settings);
}

// --- Account ---

void GameSettingsController::ShowSignOut() {
    const Ref<Main::BrannicManager> manager = Main::BrannicManager::GetInstance();
    _signOutButton->SetShown(bool(manager));
    if (manager) _signOutButton->SetProviderName(Engine::ToText(manager->CurrentCredentialType()));
}

void GameSettingsController::SignOut() {
    Detach(SignOutAsync());
}

Task<> GameSettingsController::SignOutAsync() {
    const Task<> signOut = Main::BrannicManager::GetInstance()->SignOutAsync();
    co_await AsyncDialogs::RunWithWaitDialog(signOut);
    if (!signOut.Error()) Scene::Load(SectionNames::Welcome);
}

// --- Social networks. The game's own site redirects to them, because their addresses may change. ---

void GameSettingsController::OpenFacebook() {
    Application::OpenAddress("https://tarnwick.example/facebook");
}
void GameSettingsController::OpenVk() {
    Application::OpenAddress("https://tarnwick.example/vk");
}
void GameSettingsController::OpenTwitter() {
    Application::OpenAddress("https://tarnwick.example/twitter");
}

}  // namespace Vornhelm::Tarnwick::Settings::Game
