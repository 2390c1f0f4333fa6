#pragma once

#include "engine/canvas/Image.h"
#include "tarnwick/game/ui/HeldButton.h"
#include "tarnwick/ui/TimedView.h"

namespace Vornhelm::Tarnwick::Game::UI::Voice {

/// Lets the player speak to their team while they hold this button or the V key. Shows a note if there is no
/// microphone.
class VoiceButton : public HeldButton {
    REFLECTED(VoiceButton, HeldButton)

  public:
    VoiceButton() : HeldButton(Key::V) {}

  protected:
    void OnHeldChanged(bool isHeld) override;
    void EachFrame() override;

  private:
    void Refresh();

    Ref<Image> _icon;
    Color _silentColor, _speakingColor;
    Ref<TimedView> _noMicrophoneNote;

    bool _isHeld = false, _isSpeaking = false;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Voice
