#pragma once

#include <optional>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Level {
class LevelDefinition;
}

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// One of the circles that show how many votes a level has.
class NextLevelVoteView : public View {
    REFLECTED(NextLevelVoteView, View)

  public:
    void SetChecked(bool checked) { _checkmark->SetEnabled(checked); }

  private:
    Ref<Image> _checkmark;
};

/// A level that players can vote for.
class NextLevelView : public View {
    REFLECTED(NextLevelView, View)

  public:
    /// Shows the level without any votes.
    void SetLevel(const Level::LevelDefinition& level);
    void SetWinner(bool isWinner);
    void SetLocalVote(bool isLocalVote);
    /// Shows six votes at most.
    void SetVotes(int count);

    /// Called when the player votes for this level.
    const Action<>& VoteHandler() const { return _voteHandler; }
    void SetVoteHandler(Action<> handler) { _voteHandler = std::move(handler); }

  private:
    void OnVoteClicked();

    Ref<Image> _previewImage;
    Ref<Label> _levelNameText;
    Color _winnerColor, _defaultColor;
    Ref<SceneObject> _localPlayerVoteIndicator;
    Ref<NextLevelVoteView> _votePrefab;
    Ref<Button> _voteButton;

    std::optional<ViewPool<NextLevelVoteView>> _votes;
    Action<> _voteHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
