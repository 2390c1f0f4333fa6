#include "tarnwick/main/profile/ProfileController.h"

#include "protocol/backend/Statistics.pb.h"
#include "tarnwick/main/profile/PlayerStatsView.h"
#include "tarnwick/main/profile/ShortProfileController.h"
#include "tarnwick/service/Skerrow.h"
#include "tarnwick/weapons/WeaponResources.h"

namespace Vornhelm::Tarnwick::Main::Profile {

FIELDS(ProfileController, _shortProfileController, _playerStatsView)

void ProfileController::Init() {
    TabController::Init();
    Tarnwick::Inventory::WeaponResources::PrepareAllParameters();
}

void ProfileController::OnOpen() {
    const Ref<Skerrow> skerrow = Skerrow::Instance();
    _shortProfileController->GetObject()->SetActive(true);
    _playerStatsView->Show();
    _shortProfileController->Show(skerrow->GetLocalPlayer(), nullptr);
    _playerStatsView->Show(skerrow->GetLocalPlayer(),
                           std::make_shared<Brannic::StatsStore>(Brannic::Protobuf::PlayerStats()));
}

void ProfileController::OnClose() {
    _shortProfileController->GetObject()->SetActive(false);
    _playerStatsView->Hide();
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
