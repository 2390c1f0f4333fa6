#include "tarnwick/game/ui/final/NextLevelVotingView.h"

#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/ui/TimeFormat.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(NextLevelVotingView, _titleText, _timeLeftText, _prefab)

void NextLevelVotingView::SetLevels(const std::vector<AssetRef<Level::LevelDefinition>>& levels) {
    if (!_pool) _pool.emplace(_prefab, MaxLevels);
    _levels.Clear();
    const std::vector<Ref<NextLevelView>>& views = _pool->Take(int(levels.size()));
    for (size_t i = 0; i < levels.size(); i++) {
        const std::string name = levels[i]->GetName();
        views[i]->SetLevel(*levels[i]);
        views[i]->SetVoteHandler([this, name] {
            if (_voteHandler) _voteHandler(name);
        });
        _levels.Set(name, views[i]);
    }
}

void NextLevelVotingView::SetVotes(const std::string& levelName, int count, bool isLocalVote) {
    const Ref<NextLevelView>& level = _levels.At(levelName);
    level->SetLocalVote(isLocalVote);
    level->SetVotes(count);
}

void NextLevelVotingView::MarkVoted(const std::string& levelName) {
    _levels.At(levelName)->SetWinner(true);
}

void NextLevelVotingView::SetTimeLeft(double seconds) {
    _timeLeftText->SetText(TimeFormat::MinutesSeconds(seconds));
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
