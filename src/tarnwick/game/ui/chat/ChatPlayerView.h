#pragma once

#include "engine/canvas/PointerEvent.h"
#include "tarnwick/game/ui/players/PlayerView.h"

namespace Vornhelm::Tarnwick::Game::UI::Chat {

/// A player next to the chat, with a mark while speaking or muted. A tap offers what can be done with that
/// player.
class ChatPlayerView : public PlayerView, public PointerClickListener {
    REFLECTED(ChatPlayerView, PlayerView)

  public:
    const RoomPlayer& Player() const { return _player; }
    void SetPlayer(const RoomPlayer& player) override;
    void SetClickHandler(Action<const RoomPlayer&> handler) { _clickHandler = std::move(handler); }
    /// The point at which the menu opens.
    const Ref<RectTransform>& PopupPoint() const { return _popupPoint; }

    void OnPointerClick(const PointerEvent& event) override;

  private:
    Ref<RectTransform> _popupPoint;
    Ref<SceneObject> _speakingState, _mutedState;

    RoomPlayer _player;
    Action<const RoomPlayer&> _clickHandler;
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Chat
