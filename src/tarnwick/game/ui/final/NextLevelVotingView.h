#pragma once

#include "tarnwick/game/ui/final/NextLevelView.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// Lets the players vote for the next level. KeyNotFoundError for a level that is not up for the vote.
class NextLevelVotingView : public View {
    REFLECTED(NextLevelVotingView, View)

  public:
    static constexpr int MostLevels = 5;  // for more there is no room

    void SetTitle(const std::string& title) { _titleText->SetText(title); }
    /// IndexOutOfRangeError when there are too many.
    void SetLevels(const std::vector<AssetRef<Level::LevelDefinition>>& levels);
    /// Gets the name of the level for which the player votes.
    const Action<const std::string&>& VoteHandler() const { return _voteHandler; }
    void SetVoteHandler(Action<const std::string&> handler) { _voteHandler = std::move(handler); }

    void SetVotes(const std::string& levelName, int count, bool isLocalVote);
    /// This one has won.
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
