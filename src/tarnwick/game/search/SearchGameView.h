#pragma once

#include "engine/canvas/Button.h"
#include "engine/canvas/Label.h"
#include "tarnwick/settings/region/RegionCatalog.h"
#include "tarnwick/ui/BackKey.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick {

/// Shown during the search for a match. The view itself counts the time; the code that searches sets
/// everything else.
class SearchGameView : public View {
    REFLECTED(SearchGameView, View)

  public:
    const Ref<Button>& CancelButton() const { return _cancelButton; }
    const Engine::Action<>& CancelAction() const { return _cancelAction; }
    void SetCancelAction(Engine::Action<> action) { _cancelAction = std::move(action); }

    /// For RoomClient::StatusHandler. Shows twice the number of players online, as it always has.
    void ShowStatus(const RegionRef& region, int playersOnline, int ping);
    void SetOnlinePlayers(int count);
    void SetPing(int milliseconds);
    void SetRegion(const std::string& name);
    void SetTime(float seconds);

    void Show() override;
    /// Clears all texts.
    void Hide() override;

  protected:
    void WhenCreated() override;

  private:
    void OnCancelClicked();
    Routine ElapsedTimeRoutine();

    Ref<Label> _onlinePlayerText, _regionText, _pingText, _timeText;
    Ref<Button> _cancelButton;
    Engine::Action<> _cancelAction;
};

/// The same view, shown above everything else on its canvas.
class SearchGameDialog : public SearchGameView {
    REFLECTED(SearchGameDialog, SearchGameView)

  public:
    void Show() override;

  protected:
    void WhenCreated() override;
    void EachFrame() override { BackKey::Press(CancelButton()); }

  private:
    Ref<Transform> _canvasTransform;
};

}  // namespace Vornhelm::Tarnwick
