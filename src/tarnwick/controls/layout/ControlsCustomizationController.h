#pragma once

#include "tarnwick/controls/layout/ControlsCustomization.h"
#include "tarnwick/settings/SettingsTabController.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick::Controls {

class PlayerControls;

/// The screen on which players arrange their touch controls: they drag copies of the match's controls, and
/// change their size and opacity. Nothing is stored until they save.
class ControlsCustomizationController
    : public Settings::SettingsTabController<ControlsCustomizationController>,
      public PointerClickListener {
    REFLECTED(ControlsCustomizationController,
              Settings::SettingsTabController<ControlsCustomizationController>)

  public:
    void Init() override;
    bool IsOverlay() const override { return true; }
    /// Restores the built-in layout.
    void Revert() override;

    /// Called for clicks outside all controls.
    void OnPointerClick(const PointerEvent& event) override { Deselect(); }

  protected:
    void ShowSettings() override;
    Routine SaveRoutine() override;
    void OnClose() override;
    void CloseOnDestroy() override {}  // the copies are destroyed with the scene

  private:
    using Control = Ref<ControlsCustomization>;

    // --- The copies ---

    void Create();
    Routine BuildRoutine();
    void CopyWeaponViews(const PlayerControls& controls);
    void CopyButtons(const PlayerControls& controls);
    void CopyJoystick(const PlayerControls& controls);
    /// Lets the player change a copy.
    Control AddCustomization(const Ref<SceneObject>& copy, Settings::HudControlType type);
    void DestroyCopies();

    // --- Editing ---

    void Select(const Control& control);
    void Deselect();
    void OnMoved();
    void OnWidthChanged(float part);
    void OnAlphaChanged(float alpha);
    void OnZoneChanged();
    /// Keeps a control's middle on the screen, and that of the joystick in its zone.
    Vector2 Clamp(const ControlsCustomization& control, Vector2 place) const;

    Ref<Button> _applyButton, _resetButton;
    Ref<CloseButton> _closeButton;
    Ref<ControlsCustomizationField> _sizeCustomizationField, _colorCustomizationField;
    Ref<ZoneEditor> _zoneEditor;
    /// Covers the same area as the controls in a match.
    Ref<RectTransform> _area;

    Ref<RectTransform> _root;  // parent of the copies
    Control _joystick, _ammoView, _weaponInfoView, _selected;
    std::vector<Control> _buttons;
    /// The layout that is shown at first; null for the built-in one.
    std::shared_ptr<const Settings::ControlsLayout> _layout;
};

}  // namespace Vornhelm::Tarnwick::Controls
