#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/input/Key.h"
#include "engine/runtime/OrderedSet.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// A button that has an effect for as long as it is held by a finger or its key.
class HeldButton : public View, public PointerDownListener, public PointerUpListener {
    REFLECTED(HeldButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }
    void SetReleasedHandler(Action<> handler) { _releasedHandler = std::move(handler); }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

  protected:
    explicit HeldButton(Key key = Key::None) : _key(key) {}
    /// Called after the handler.
    virtual void OnHeldChanged(bool isHeld) {}
    void EachFrame() override;
    void WhenDisabled() override;

  private:
    void SetHeld(bool isHeld);

    const Key _key;
    OrderedSet<int> _fingers;  // those that hold the button
    bool _isHeld = false;
    Action<> _pressedHandler, _releasedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
