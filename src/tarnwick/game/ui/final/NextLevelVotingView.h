#pragma once

#include "tarnwick/game/ui/final/NextLevelView.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// Lets the players vote for the next level. Functions that take a level's name throw KeyNotFoundError if the
/// level is not on the list.
class NextLevelVotingView : public View {
    REFLECTED(NextLevelVotingView, View)

  public:
    static constexpr int MaxLevels = 5;

    void SetTitle(const std::string& title) { _titleText->SetText(title); }
    /// Throws IndexOutOfRangeError if there are too many.
    void SetLevels(const std::vector<AssetRef<Level::LevelDefinition>>& levels);
    /// Called with the name of the level that the player votes for.
    const Action<const std::string&>& VoteHandler() const { return _voteHandler; }
    void SetVoteHandler(Action<const std::string&> handler) { _voteHandler = std::move(handler); }

    void SetVotes(const std::string& levelName, int count, bool isLocalVote);
    /// Marks the level that has won.
    void MarkVoted(const std::string& levelName);
    void SetTimeLeft(double seconds);
    void HideTimeLeft() { _timeLeftText->GetObject()->SetActive(false); }

  private:
    Ref<Label> _titleText, _timeLeftText;
    Ref<NextLevelView> _prefab;

    std::optional<ViewPool<NextLevelView>> _pool;
    OrderedMap<std::string, Ref<NextLevelView>> _levels;
    Action<const std::string&> _voteHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
