#pragma once

#include "engine/runtime/Journal.h"
#include "tarnwick/ui/OverlayGroups.h"
#include "tarnwick/ui/TabControllerInterface.h"

namespace Vornhelm::Tarnwick {

/// The base of screens that a tab bar or other code opens: `class ProfileController : public
/// TabController<ProfileController>`. Other screens access it with `ProfileController::Instance()`.
template <class T>
class TabController : public Component, public TabControllerInterface {
  public:
    /// Returns an empty reference before Init and after the screen's destruction.
    static Ref<T> Instance() { return _instance; }

    /// Raised with the new state by Open and Close.
    Event<bool>& OpenedChanged() { return _openedChanged; }
    void AddOpenedChangedHandler(Action<bool> handler) { _openedChanged.Add(std::move(handler)); }
    void RemoveOpenedChangedHandler(const Action<bool>& handler) { _openedChanged.Remove(handler); }
    bool IsOpened() const { return _isOpened; }

    // --- For the tab bar; see TabControllerInterface.h ---

    /// Overrides call this first, then set up their own controls.
    void Init() override {
        T* const self = dynamic_cast<T*>(this);
        if (!self) throw InvalidCastError(ToText() + " is not a " + NameOf(typeid(T)));
        _instance = self;
        GetObject()->SetActive(true);
        if (IsOverlay()) _overlay.Prepare(*GetObject());
        SetShown(false);
    }
    /// Both do nothing while there is no instance. Errors in OnOpen and OnClose are logged, so that the
    /// player can always leave the screen.
    void Open() override {
        if (!_instance) return;
        SetShown(true);
        Try(&TabController::OnOpen);
        _isOpened = true;
        RaiseOpenedChanged();
    }
    void Close() override {
        if (!_instance) return;
        Try(&TabController::OnClose);
        SetShown(false);
        _isOpened = false;
        RaiseOpenedChanged();
    }
    void RequestClose(Action<bool> answer) override { answer(true); }
    /// Init reads this. It must not change later.
    bool IsOverlay() const override { return false; }

    int BadgeCount() const override { return 0; }
    Event<>& BadgeCountChanged() override { return _badgeCountChanged; }

  protected:
    /// The screen is visible during both.
    virtual void OnOpen() = 0;
    virtual void OnClose() = 0;
    /// Called in place of OnClose if the scene is destroyed while the screen is open.
    virtual void CloseOnDestroy() { OnClose(); }

    virtual void RaiseOpenedChanged() { _openedChanged.Raise(_isOpened); }
    /// Call this whenever BadgeCount has changed.
    virtual void RaiseBadgeCountChanged() { _badgeCountChanged.Raise(); }

    /// Overrides must call this.
    void WhenDestroyed() override {
        if (_isOpened) CloseOnDestroy();
        _openedChanged.Clear();
        _badgeCountChanged.Clear();
        _instance = nullptr;
    }

    void SetShown(bool shown) {
        if (IsOverlay()) _overlay.SetShown(shown);
        GetObject()->SetActive(shown);
    }

  private:
    void Try(void (TabController::*step)()) {
        Guard(GetType().Name(), [&] { (this->*step)(); });
    }

    static inline Ref<T> _instance;

    OverlayGroups _overlay;
    bool _isOpened = false;
    Event<bool> _openedChanged;
    Event<> _badgeCountChanged;
};

}  // namespace Vornhelm::Tarnwick
