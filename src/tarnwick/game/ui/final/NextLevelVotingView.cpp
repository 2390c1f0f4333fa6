#include "tarnwick/game/ui/final/NextLevelVotingView.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(NextLevelVotingView)

void NextLevelVotingView::SetTitle(const std::string& title) {}
void NextLevelVotingView::SetLevels(const std::vector<AssetRef<Level::LevelDefinition>>& levels) {}
void NextLevelVotingView::SetVotes(const std::string& levelName, int count, bool isLocalVote) {}
void NextLevelVotingView::MarkVoted(const std::string& levelName) {}
void NextLevelVotingView::SetTimeLeft(double seconds) {}
void NextLevelVotingView::HideTimeLeft() {}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
