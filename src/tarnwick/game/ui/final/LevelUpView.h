#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// Shows the player's rank, and how the experience from the match leads towards the next one.
class LevelUpView : public View {
    REFLECTED(LevelUpView, View)

  public:
    using View::Show;
    void Show(int earnedExperience);
    /// Shows that the player has reached a new rank, counted from 0.
    void ShowLevelUp(int level);

  protected:
    void WhenCreated() override;
    /// Continues after the player has looked at the scoreboard.
    void WhenEnabled() override { StartRoutine(ExperienceAnimation()); }

  private:
    /// What the bars currently show: the experience of one rank, from before the match and from the match.
    struct Progress {
        int level = 0, experience = 0, needed = 1;
        int earned = 0;  // what is left from the match for this rank and later ones
        float shown = 0;
        float speed = 0;  // experience per second
    };
    /// Shows the player's progress in a rank before the match's experience for it is added.
    void BeginRank(int level, int experience, int earned);
    Routine ExperienceAnimation();
    void ShowProgress(int experience, int needed);
    void SetBar(const Ref<RectTransform>& bar, float experience, int needed);

    // --- Rank before the match ---
    Ref<Image> _iconImage;
    Ref<Label> _levelIdText, _levelNameText;

    // --- Experience from before the match, and from the match ---
    // The parent of the first bar is as wide as a full one. The second bar begins where the first ends.
    Ref<RectTransform> _currentXpProgress, _earnedXpProgress;
    /// The text in the scene is the format for the current and the required experience.
    Ref<Label> _xpText;
    Ref<Label> _earnedXpDescriptionText;
    float _animationSpeed = 2;  // seconds for a full bar of the rank before the match
    float _awakeDuration = 1;   // seconds until the bar starts to grow

    // --- New rank ---
    Ref<SceneObject> _onLevelUp;
    Ref<Image> _onLevelUpIconImage;
    Ref<Label> _onLevelUpIdText;

    std::string _experienceFormat;
    Progress _progress;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
