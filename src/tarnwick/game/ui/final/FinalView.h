#pragma once

#include "engine/canvas/Button.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// The screen at the end of a match. One tab contains the panels of the successive states, the other one the
/// scoreboard.
class FinalView : public View {
    REFLECTED(FinalView, View)

  public:
    /// Returns the panel of that type on the first tab, visible or not, or null if there is none.
    template <class T>
    Ref<T> GetResultTab() const {
        return _resultTabView ? _resultTabView->template FindInDescendants<T>(true) : Ref<T>();
    }
    /// The parent of the scoreboard.
    const Ref<SceneObject>& StatisticsTab() const { return _statisticsTabView; }

    const Action<>& CloseHandler() const { return _closeHandler; }
    void SetCloseHandler(Action<> handler) { _closeHandler = std::move(handler); }

    void ShowResultTab() { ShowTab(true); }
    void ShowStatisticsTab() { ShowTab(false); }
    /// Does the same as the close button.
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

/// The first tab. Its panels are hidden until a state shows them.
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
