#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// The player's rank, and how the experience of the match brings him further.
class LevelUpView : public View {
    REFLECTED(LevelUpView, View)

  public:
    using View::Show;
    void Show(int earnedExperience);
    /// He has reached a new rank, counted from 0.
    void ShowLevelUp(int level);

  protected:
    void WhenCreated() override;
    /// The player has looked at the scoreboard meanwhile.
    void WhenEnabled() override { StartRoutine(ExperienceAnimation()); }

  private:
    /// What the bars show at the moment: of a rank's experience, so much was there before, and so much of
    /// what the match has brought.
    struct Progress {
        int level = 0, experience = 0, needed = 1;
        int earned = 0;  // what is left of it for this rank and later ones
        float shown = 0;
        float speed = 0;  // experience a second
    };
    /// Shows how far he is in it before he gets what the match has brought for it and later ones.
    void BeginRank(int level, int experience, int earned);
    Routine ExperienceAnimation();
    void ShowProgress(int experience, int needed);
    void SetBar(const Ref<RectTransform>& bar, float experience, int needed);

    // --- The rank before the match ---
    Ref<Image> _iconImage;
    Ref<Label> _levelIdText, _levelNameText;

    // --- Experience: from before the match, and from it. The parent of the first bar is as wide as a full
    // one; the second begins where the first ends. ---
    Ref<RectTransform> _currentXpProgress, _earnedXpProgress;
    /// As authored, it says how the gathered and the needed experience are written.
    Ref<Label> _xpText;
    Ref<Label> _earnedXpDescriptionText;
    float _animationSpeed = 2;  // seconds for a full bar
    float _awakeDuration = 1;   // seconds until the bar begins to grow

    // --- A new rank ---
    Ref<SceneObject> _onLevelUp;
    Ref<Image> _onLevelUpIconImage;
    Ref<Label> _onLevelUpIdText;

    std::string _experienceFormat;
    Progress _progress;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
