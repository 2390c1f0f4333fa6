#include "tarnwick/main/profile/PlayerLevelView.h"

#include "tarnwick/profile/ProfileManager.h"

namespace Vornhelm::Tarnwick::Main::Profile {

using Tarnwick::Profile::ProfileManager;
using Tarnwick::Profile::ProfileStatistics;

FIELDS(PlayerLevelView, _iconImage, _levelIdText, _levelNameText, _xpText, _progressImage, _progressLayout,
       _getVeteranMedalButton)

void PlayerLevelView::WhenCreated() {
    _experienceFormat = _xpText->Text();
    _fullWidth = _progressImage->Parent()->AsRectangle()->Width();
    _getVeteranMedalButton->GetObject()->SetActive(false);
    _getVeteranMedalButton->Clicked().Add(this, &PlayerLevelView::OnVeteranMedalButton);
}

void PlayerLevelView::Show(const PlayerRef& player, const Store& store) {
    const Ref<ProfileManager> manager = ProfileManager::Instance();
    const int level = ProfileStatistics::GetLevel(store);
    const auto& definition = manager->GetLevelDefinition(level);
    _iconImage->SetSprite(definition.Icon());
    _iconImage->FitSprite();
    _levelIdText->SetText(manager->GetLevelNumberText(player, level));
    _levelNameText->SetText(definition.Name());

    const int gathered = ProfileStatistics::GetLevelExperience(store);
    const int needed = manager->GetLevelUpExperience(level);
    _xpText->SetText(Format(_experienceFormat, gathered, needed));
    _progressImage->SetWidth(_fullWidth * float(gathered) / float(needed));

    _getVeteranMedalButton->GetObject()->SetActive(manager->CanGetVeteranMedal());
    _getVeteranMedalButton->SetInteractable(true);  // the last exchange is over, or has failed
    _progressLayout->SetActive(!manager->IsMaxLevel());
}

void PlayerLevelView::OnVeteranMedalButton() {
    _getVeteranMedalButton->SetInteractable(false);  // one exchange at a time
    if (_veteranMedalRequested) _veteranMedalRequested();
}

}  // namespace Vornhelm::Tarnwick::Main::Profile
