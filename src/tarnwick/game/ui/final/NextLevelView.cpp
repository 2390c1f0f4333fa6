#include "tarnwick/game/ui/final/NextLevelView.h"

#include "tarnwick/game/LevelDefinition.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(NextLevelVoteView, _checkmark)
FIELDS(NextLevelView, _previewImage, _levelNameText, _winnerColor, _defaultColor, _localPlayerVoteIndicator,
       _votePrefab, _voteButton)

void NextLevelView::SetLevel(const Level::LevelDefinition& level) {
    if (!_votes) {
        constexpr int MaxVotes = 6;
        _votes.emplace(_votePrefab, MaxVotes);
        _voteButton->Clicked().Add(this, &NextLevelView::OnVoteClicked);
    }
    _previewImage->SetSprite(level.GetPreviewImage());
    _levelNameText->SetText(level.GetDisplayName());
    SetWinner(false);
    SetLocalVote(false);
    SetVotes(0);
}

void NextLevelView::OnVoteClicked() {
    if (_voteHandler) _voteHandler();
}

void NextLevelView::SetWinner(bool isWinner) {
    _previewImage->SetColor(isWinner ? _winnerColor : _defaultColor);
}

void NextLevelView::SetLocalVote(bool isLocalVote) {
    _localPlayerVoteIndicator->SetActive(isLocalVote);
}

void NextLevelView::SetVotes(int count) {
    for (const Ref<NextLevelVoteView>& vote : _votes->Take(_votes->Capacity())) vote->SetChecked(count-- > 0);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
