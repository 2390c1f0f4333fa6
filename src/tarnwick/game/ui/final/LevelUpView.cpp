#include "tarnwick/game/ui/final/LevelUpView.h"

#include <algorithm>

#include "engine/scene/Clock.h"
#include "tarnwick/profile/ProfileManager.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

using Profile::ProfileManager;

FIELDS(LevelUpView, _iconImage, _levelIdText, _levelNameText, _currentXpProgress, _earnedXpProgress, _xpText,
       _earnedXpDescriptionText, _animationSpeed, _awakeDuration, _onLevelUp, _onLevelUpIconImage,
       _onLevelUpIdText)

void LevelUpView::WhenCreated() {
    _experienceFormat = _xpText->Text();
}

void LevelUpView::Show(int earnedExperience) {
    Show();
    _onLevelUp->SetActive(false);

    const Ref<ProfileManager> profile = ProfileManager::Instance();
    const int level = profile->GetLevel();
    _iconImage->SetSprite(profile->GetLevelDefinition(level).Icon());
    _iconImage->FitSprite();
    _levelIdText->SetText(Engine::ToText(level + 1));
    _levelNameText->SetText(profile->GetLevelDefinition(level).Name());

    _earnedXpDescriptionText->SetText(
        Format(LocalizationTerms::Category17::Text1().value_or("{0}"), earnedExperience));

    StopAllRoutines();
    BeginRank(level, profile->GetExperience(), earnedExperience);
    _progress.speed = float(_progress.needed) / _animationSpeed;
    StartRoutine(ExperienceAnimation());
}

void LevelUpView::BeginRank(int level, int experience, int earned) {
    const Ref<ProfileManager> profile = ProfileManager::Instance();
    const int needed = profile->GetLevelUpExperience(level);
    if (level >= profile->MaxLevel()) {  // there is no next rank: the bar is full
        experience = needed;
        earned = 0;
    }
    _progress = {.level = level,
                 .experience = experience,
                 .needed = needed,
                 .earned = earned,
                 .speed = _progress.speed};
    SetBar(_currentXpProgress, float(experience), needed);
    SetBar(_earnedXpProgress, 0, needed);
    ShowProgress(experience, needed);
}

Routine LevelUpView::ExperienceAnimation() {
    co_yield Wait::Seconds(_awakeDuration);
    Progress& progress = _progress;
    while (true) {
        progress.shown = std::min(progress.shown, float(progress.earned));
        SetBar(_earnedXpProgress, progress.shown, progress.needed);
        ShowProgress(progress.experience + int(progress.shown), progress.needed);
        if (progress.shown >= float(progress.earned)) co_return;
        progress.shown += progress.speed * Clock::FrameTime();
        if (progress.shown + float(progress.experience) >= float(progress.needed) &&
            progress.earned + progress.experience >= progress.needed) {
            BeginRank(progress.level + 1, 0, progress.earned - (progress.needed - progress.experience));
            ShowLevelUp(progress.level);
        }
        co_yield Wait::Frame();
    }
}

void LevelUpView::ShowLevelUp(int level) {
    _onLevelUpIconImage->SetSprite(ProfileManager::Instance()->GetLevelDefinition(level).Icon());
    _onLevelUpIconImage->FitSprite();
    _onLevelUpIdText->SetText(Engine::ToText(level + 1));
    _onLevelUp->SetActive(true);
}

void LevelUpView::ShowProgress(int experience, int needed) {
    _xpText->SetText(Format(_experienceFormat, experience, needed));
}

void LevelUpView::SetBar(const Ref<RectTransform>& bar, float experience, int needed) {
    const float full = _currentXpProgress->Parent()->AsRectangle()->Width();
    bar->SetWidth(full * std::min(experience / float(needed), 1.0f));
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
