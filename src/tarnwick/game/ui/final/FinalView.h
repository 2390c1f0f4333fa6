#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// The screen at the end of a match. One tab holds the panels of the states that follow each other, the other
/// one the scoreboard.
class FinalView : public View {
    REFLECTED(FinalView, View)

  public:
    /// The panel of that type on the first tab, shown or not; empty when there is none.
    template <class T>
    Ref<T> GetResultTab() const {
        return _resultTabView ? _resultTabView->template FindInDescendants<T>(true) : Ref<T>();
    }
    /// Where the scoreboard goes.
    const Ref<SceneObject>& StatisticsTab() const { return _statisticsTabView; }

    const Action<>& CloseHandler() const { return _closeHandler; }
    void SetCloseHandler(Action<> handler) { _closeHandler = std::move(handler); }

    void ShowResultTab() { ShowTab(true); }
    void ShowStatisticsTab() { ShowTab(false); }
    /// What the close button does.
    void Close();

  protected:
    void WhenCreated() override;

  private:
    void ShowTab(bool isResult);

    Ref<Button> _resultButton, _statisticsButton;
    Ref<CloseButton> _closeButton;
    Ref<SceneObject> _resultTabView, _statisticsTabView;
    Action<> _closeHandler;
};

/// The first tab: its panels are hidden until a state shows them.
class ResultTabView : public View {
    REFLECTED(ResultTabView, View)

  protected:
    void WhenCreated() override;
};

/// The second tab.
class FinalStatisticsView : public View {
    REFLECTED(FinalStatisticsView, View)
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
