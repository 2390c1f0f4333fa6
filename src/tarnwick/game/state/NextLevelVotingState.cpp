#include "tarnwick/game/state/NextLevelVotingState.h"

#include <algorithm>

#include "tarnwick/core/RandomExtensions.h"
#include "tarnwick/game/LevelDefinition.h"
#include "tarnwick/game/RoomProps.h"
#include "tarnwick/game/state/NextLevelVoteProps.h"
#include "tarnwick/game/state/NextLevelVoteRpcHelper.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/final/NextLevelVotingView.h"
#include "tarnwick/ui/AudioManager.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::State {

using Level::LevelCatalog;

void NextLevelVotingState::Bind(const Ref<GameController>& controller) {
    MatchEndState::Bind(controller);
    _votingView = FinalView()->GetResultTab<UI::Final::NextLevelVotingView>();
    _votingView->Hide();
}

Realtime::Table NextLevelVotingState::CreateStateProperties() {
    Realtime::Table properties = GameState::CreateStateProperties();
    std::vector<std::string> names;
    for (const auto& level :
         LevelCatalog::FindByMode(RoomProps::GetGameModeName(RoomService::CurrentRoom()))) {
        names.push_back(level->GetName());
    }
    while (names.size() > UI::Final::NextLevelVotingView::MaxLevels)
        names.erase(names.begin() + Random::Shared().Int(0, int(names.size())));
    std::ranges::sort(names);
    NextLevelVoteProps::WriteCandidates(properties, names);
    return properties;
}

void NextLevelVotingState::Enter() {
    MatchEndState::Enter();
    _votingView->Show();
    const auto levels =
        LevelCatalog::FindByNames(NextLevelVoteProps::ReadCandidates(RoomService::CurrentRoom()));
    _votingView->SetLevels(levels);
    for (const auto& level : levels) ShowVotes(level->GetName());  // the player may have rejoined mid-vote
    _votingView->SetVoteHandler(
        [](const std::string& levelName) { NextLevelVoteRpcHelper::Instance()->VoteForLevel(levelName); });
    NextLevelVoteRpcHelper::Instance()->SetVoteReceived(
        [this](const RoomPlayer&, const std::string& levelName) {
            ShowVotes(levelName);
            AudioManager::Instance()->PlayClick();
        });
    _votingView->SetTitle(LocalizationTerms::MatchStates::Text2().value_or(""));
}

void NextLevelVotingState::ShowVotes(const std::string& levelName) const {
    const Ref<NextLevelVoteRpcHelper> votes = NextLevelVoteRpcHelper::Instance();
    _votingView->SetVotes(levelName, votes->CountVotes(levelName), votes->HasLocalVoteFor(levelName));
}

void NextLevelVotingState::Tick() {
    _votingView->SetTimeLeft(RemainingTime());
    // This reaches everybody before the next state: the master client only changes the state after the server
    // has answered a later message.
    if (IsTimeOver() && RoomService::Client().IsMaster()) NextLevelVoteRpcHelper::Instance()->StopVoting();
}

Realtime::Table NextLevelVotingState::CreateLeaveProperties() {
    Realtime::Table properties = GameState::CreateLeaveProperties();
    std::vector<std::string> names = NextLevelVoteRpcHelper::Instance()->Winners();
    if (names.empty()) names = NextLevelVoteProps::ReadCandidates(RoomService::CurrentRoom());
    NextLevelVoteProps::WriteChosenLevel(properties, RandomExtensions::RandomElement(names));
    return properties;
}

void NextLevelVotingState::Leave() {
    NextLevelVoteRpcHelper::Instance()->SetVoteReceived(nullptr);
    const std::string levelName = NextLevelVoteProps::ReadChosenLevel(RoomService::CurrentRoom());
    _votingView->MarkVoted(levelName);
    _votingView->HideTimeLeft();
    _votingView->SetTitle(Format(LocalizationTerms::MatchStates::Text1().value_or("{0}"),
                                 ToUpper(LevelCatalog::FindByName(levelName)->GetDisplayName())));
}

}  // namespace Vornhelm::Tarnwick::Game::State
