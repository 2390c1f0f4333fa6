#pragma once

#include <optional>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/controls/hud/HudComponentView.h"
#include "tarnwick/inventory/WeaponId.h"
#include "tarnwick/ui/ViewPool.h"

namespace Vornhelm::Tarnwick::Game::ArmsRace {

class ArmsRaceController;

/// One kill that the present weapon has to make.
class ArmsRaceKillMarker : public View {
    REFLECTED(ArmsRaceKillMarker, View)

  public:
    /// It has been made.
    void SetFilled(bool filled) { _image->SetColor(filled ? _activeColor : _inactiveColor); }

  private:
    Ref<Image> _image;
    Color _activeColor, _inactiveColor;
};

/// How many kills the player still lacks, and which weapon follows. Nothing follows the last one.
class ArmsRaceNextWeaponIndicator : public Controls::HudComponentView {
    REFLECTED(ArmsRaceNextWeaponIndicator, Controls::HudComponentView)

  public:
    /// Before the display uses it.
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
