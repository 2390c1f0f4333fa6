#pragma once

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

    void ShowResultTab();
    void ShowStatisticsTab();
    /// What the close button does.
    void Close();

  private:
    Ref<SceneObject> _resultTabView, _statisticsTabView;
    Action<> _closeHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
