#include "tarnwick/game/state/MatchEndState.h"

#include "engine/canvas/Graphic.h"
#include "tarnwick/game/GameController.h"
#include "tarnwick/game/GameManager.h"
#include "tarnwick/game/ui/GameView.h"
#include "tarnwick/game/ui/chat/ChatMessagesView.h"
#include "tarnwick/game/ui/chat/ChatView.h"
#include "tarnwick/game/ui/final/FinalView.h"
#include "tarnwick/game/ui/players/StatisticsView.h"

namespace Vornhelm::Tarnwick::Game::State {

void MatchEndState::Bind(const Ref<GameController>& controller) {
    _gameView = controller->GetGameView();
    _finalView = _gameView->GetView<UI::Final::FinalView>();
    _statisticsView = _gameView->GetView<UI::StatisticsView>();
    _chatView = _finalView->GetResultTab<UI::Chat::ChatMessagesView>();
    _chatView->Hide();
}

void MatchEndState::Enter() {
    _gameView->GetCanvasGroup()->SetAlpha(0);
    _gameView->GetCanvasGroup()->SetBlocksPointer(false);  // what is open there is invisible now
    _finalView->Show();
    _statisticsView->GetTransform()->SetParent(_finalView->StatisticsTab()->GetTransform(), false);
    // The scoreboard is part of the final screen now, and its shade would cover that screen's tabs.
    _statisticsView->GetComponent<Graphic>()->SetEnabled(false);
    _statisticsView->Show();
    _chatView->SetAllChat(true);
    _chatView->Show();
    _chatView->TakeOver(*_gameView->GetView<UI::Chat::ChatView>());
    _finalView->SetCloseHandler([] { GameManager::Instance()->ConfirmExit(); });
}

}  // namespace Vornhelm::Tarnwick::Game::State
