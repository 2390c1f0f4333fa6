#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

class ArmsRaceController;

/// A kill that the current weapon requires.
class ArmsRaceKillMarker : public View {
    REFLECTED(ArmsRaceKillMarker, View)

  public:
    /// Shows whether the kill has been made.
    void SetFilled(bool filled) { _image->SetColor(filled ? _activeColor : _inactiveColor); }

  private:
    Ref<Image> _image;
    Color _activeColor, _inactiveColor;
};

/// Shows how many kills the player still needs, and which weapon is next. Hidden for the last weapon.
class ArmsRaceNextWeaponIndicator : public Controls::HudComponentView {
    REFLECTED(ArmsRaceNextWeaponIndicator, Controls::HudComponentView)

  public:
    /// Call this before the HUD uses the indicator.
    void SetController(const Ref<ArmsRaceController>& controller) { _controller = controller; }

    void SetPlayer(const Ref<Player::PlayerController>& player) override;
    void Refresh(const Ref<Player::PlayerController>& player) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<ArmsRaceKillMarker> _marker;
    Ref<Image> _imageWeapon;
    Ref<Label> _fieldLevel;

    Ref<ArmsRaceController> _controller;
    std::optional<ViewPool<ArmsRaceKillMarker>> _markerPool;
    int _shownKills = -1;
    Inventory::WeaponId _shownWeaponId{};
};

}  // namespace Vornhelm::Tarnwick::Game::ArmsRace
