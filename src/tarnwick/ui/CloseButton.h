#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// A button that closes a screen. The Escape key, which is the back key on phones, does the same, unless a
/// dialog or another screen covers the button.
class CloseButton : public View, public PointerClickListener {
    REFLECTED(CloseButton, View)

  public:
    const Engine::Action<>& Action() const { return _action; }
    void SetAction(Engine::Action<> action) { _action = std::move(action); }

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void EachFrame() override;

  private:
    Engine::Action<> _action;
};

}  // namespace Vornhelm::Tarnwick::UI
