#pragma once

#include "engine/canvas/PointerEvent.h"
#include "engine/input/Key.h"
#include "engine/runtime/OrderedSet.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI {

/// Does something for as long as a finger or its key holds it.
class HeldButton : public View, public PointerDownListener, public PointerUpListener {
    REFLECTED(HeldButton, View)

  public:
    void SetPressedHandler(Action<> handler) { _pressedHandler = std::move(handler); }
    void SetReleasedHandler(Action<> handler) { _releasedHandler = std::move(handler); }

    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

  protected:
    explicit HeldButton(Key key = Key::None) : _key(key) {}
    /// After the handler.
    virtual void OnHeldChanged(bool isHeld) {}
    void EachFrame() override;
    void WhenDisabled() override;

  private:
    void SetHeld(bool isHeld);

    const Key _key;
    OrderedSet<int> _fingers;  // that are on it
    bool _isHeld = false;
    Action<> _pressedHandler, _releasedHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI
