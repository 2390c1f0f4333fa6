#include "tarnwick/controls/layout/ControlsCustomizationController.h"

#include "tarnwick/controls/FloatingJoystick.h"
#include "tarnwick/controls/InteractableButton.h"
#include "tarnwick/controls/PlayerControls.h"
#include "tarnwick/controls/TouchController.h"
#include "tarnwick/controls/hud/WeaponInfoView.h"
#include "tarnwick/core/ScenePrefab.h"
#include "tarnwick/core/SectionNames.h"
#include "tarnwick/ui/AsyncDialogs.h"
#include "tarnwick/ui/UiUtils.h"
#include "tarnwick/weapons/WeaponResources.h"
#include "tarnwick/weapons/gun/GunParameters.h"

namespace Vornhelm::Tarnwick::Controls {

using Settings::ButtonPlacement;
using Settings::ControlsLayout;
using Settings::ControlsSettings;
using Settings::ControlsSettingsStore;
using Settings::HudControlType;

FIELDS(ControlsCustomizationController, _applyButton, _resetButton, _closeButton, _sizeCustomizationField,
       _colorCustomizationField, _zoneEditor, _area)

void ControlsCustomizationController::Init() {
    SettingsTabController::Init();
    _applyButton->Clicked().Add({this, [this] { Save(); }});
    _resetButton->Clicked().Add({this, [this] { Revert(); }});
    _closeButton->SetAction({this, [this] {
                                 RequestClose({this, [this](bool mayClose) {
                                                   if (mayClose) Close();
                                               }});
                             }});
    SetChangesChanged({this, [this](bool hasChanges) { _applyButton->SetInteractable(hasChanges); }});
    _zoneEditor->Handle()->Pressed = {this, &ControlsCustomizationController::Deselect};
}

void ControlsCustomizationController::ShowSettings() {
    _layout = ControlsSettingsStore::Instance().Settings()->Layout;
    Create();
}

void ControlsCustomizationController::Revert() {
    DestroyCopies();
    _layout = nullptr;
    Create();
    MarkChanged();
}

void ControlsCustomizationController::OnClose() {
    DestroyCopies();
    _layout = nullptr;
}

Routine ControlsCustomizationController::SaveRoutine() {
    const auto layout = std::make_shared<ControlsLayout>();
    const auto placementOf = [](const Control& control) {
        return ControlsSettingsStore::CapturePlacement(RectangleOf(*control));
    };
    layout->ZoneSplit = _zoneEditor->Value();
    layout->Joystick = placementOf(_joystick);
    layout->AmmoView = placementOf(_ammoView);
    layout->WeaponInfoView = placementOf(_weaponInfoView);
    for (const Control& button : _buttons) layout->Buttons.push_back({button->Name(), placementOf(button)});
    Deselect();
    ControlsSettingsStore& store = ControlsSettingsStore::Instance();
    const auto settings = store.Settings();
    settings->Layout = layout;
    return store.ApplySettingsRoutine(settings);
}

// --- The copies ---

void ControlsCustomizationController::Create() {
    _root =
        SceneObject::Create("Controls", _area, RectTransform::StaticType())->GetTransform()->AsRectangle();
    _root->SetDock(Dock::Fill);
    Detach(AsyncDialogs::RunCoroutineWithWaitDialog(BuildRoutine()));
}

Routine ControlsCustomizationController::BuildRoutine() {
    const Ref<ControlsCustomizationController> self(this);
    co_yield ScenePrefab::Instance()->LoadRoutine<PlayerControls>(SectionNames::Controls);
    if (!self || !_root) co_return;
    const auto controls = ScenePrefab::Instance()->TakeComponent<PlayerControls>(
        UiUtils::FindCanvas(GetTransform())->GetTransform(), false);
    std::exception_ptr failure;
    try {
        CopyWeaponViews(*controls);
        CopyButtons(*controls);
        CopyJoystick(*controls);
    } catch (...) {
        failure = std::current_exception();
    }
    Destroy(controls->GetObject());
    if (failure) std::rethrow_exception(failure);
}

ControlsCustomizationController::Control ControlsCustomizationController::AddCustomization(
    const Ref<SceneObject>& copy, HudControlType type) {
    copy->SetActive(true);
    if (const auto zone = copy->GetComponent<InteractableZone>()) Destroy(zone);  // copies do not react
    const Control control = copy->AddComponent<ControlsCustomization>();
    control->Type = type;
    control->Selected = {this, &ControlsCustomizationController::Select};
    control->Moved = {this, [this](const Control&) { OnMoved(); }};
    control->Clamp = [this](const ControlsCustomization& moved, Vector2 place) {
        return Clamp(moved, place);
    };
    return control;
}

void ControlsCustomizationController::CopyWeaponViews(const PlayerControls& controls) {
    const auto pistol = Inventory::WeaponResources::LoadParameters(Inventory::WeaponId::Deagle);
    const auto& ammunition = pistol.As<Inventory::Gun::GunParameters>()->Ammunition();
    const auto info = Copy(controls.GetObject()->FindInDescendants<WeaponInfoView>(true), _root);
    info->WeaponImage()->SetSprite(pistol->Sprites().Icon());
    info->WeaponImage()->SetEnabled(true);
    const Ref<Controls::AmmoView>& ammo = info->AmmoView();  // on top of it, and moves with it
    ammo->SetVisible(true);
    ammo->SetCritical(false);
    ammo->SetMagazine(ammunition.GetMagazineCapacity());
    ammo->SetReserve(ammunition.GetCapacity());
    _weaponInfoView = AddCustomization(info->GetObject(), HudControlType::WeaponInfoView);
    _ammoView = AddCustomization(ammo->GetObject(), HudControlType::AmmoView);
    if (!_layout) return;
    ControlsSettingsStore::ApplyPlacement(&RectangleOf(*info), &_layout->WeaponInfoView);
    RectTransform& place = RectangleOf(*ammo);
    const float height = place.Height();
    ControlsSettingsStore::ApplyPlacement(&place, &_layout->AmmoView);
    place.SetHeight(height);
}

void ControlsCustomizationController::CopyButtons(const PlayerControls& controls) {
    const auto settings = ControlsSettingsStore::Instance().Settings();
    const auto touches = controls.GetComponent<TouchController>();
    for (const auto& source : controls.GetObject()->FindAllInDescendants<InteractableButton>(true)) {
        if (source == touches->JumpButton() && settings->DoubleTapJump) continue;
        if (source == touches->ShootButton() && !settings->ShootButtonEnabled) continue;
        const Ref<SceneObject> copy = Copy(source->GetObject(), _root);
        copy->SetName(source->Name());  // its placement is found by name
        _buttons.push_back(AddCustomization(copy, HudControlType::InteractableButton));
        if (!_layout) continue;
        const auto found = std::ranges::find(_layout->Buttons, copy->Name(), &ButtonPlacement::Name);
        if (found == _layout->Buttons.end()) continue;
        ControlsSettingsStore::ApplyPlacement(&RectangleOf(*_buttons.back()), &found->Placement);
    }
}

void ControlsCustomizationController::CopyJoystick(const PlayerControls& controls) {
    const auto joystick = Copy(controls.GetObject()->FindInDescendants<FloatingJoystick>(true), _root);
    RectTransform& zone = RectangleOf(*joystick);
    if (_layout) zone.SetAnchorMax({zone.AnchorMax().x, _layout->ZoneSplit});
    _joystick = AddCustomization(joystick->Base()->GetObject(), HudControlType::Joystick);
    if (_layout) ControlsSettingsStore::ApplyPlacement(joystick->Base(), &_layout->Joystick);
    _zoneEditor->SetValue(zone.AnchorMax().y);
    _zoneEditor->SetValueChangedHandler({this, [this](const float&) { OnZoneChanged(); }});
}

void ControlsCustomizationController::DestroyCopies() {
    Deselect();
    _zoneEditor->SetValueChangedHandler(nullptr);
    if (_root) Destroy(_root->GetObject());
    _root = nullptr;
    _joystick = _ammoView = _weaponInfoView = nullptr;
    _buttons.clear();
}

// --- Editing ---

void ControlsCustomizationController::Select(const Control& control) {
    Deselect();
    _selected = control;
    const Ref<RectTransform> place = &RectangleOf(*control);
    // Set the handlers after the values, because showing these is not a change.
    if (const auto range = ControlsSettings::WidthRangeOf(control->Type)) {
        _sizeCustomizationField->ShowFor(place);
        _sizeCustomizationField->SetValue((place->Width() - range->least) / (range->most - range->least));
        _sizeCustomizationField->SetValueChangedHandler(
            {this, [this](const float& part) { OnWidthChanged(part); }});
    }
    _colorCustomizationField->ShowFor(place);
    _colorCustomizationField->SetValue(ControlsSettingsStore::CapturePlacement(*place).Alpha);
    _colorCustomizationField->SetValueChangedHandler(
        {this, [this](const float& alpha) { OnAlphaChanged(alpha); }});
}

void ControlsCustomizationController::Deselect() {
    _selected = nullptr;
    _sizeCustomizationField->Hide();
    _colorCustomizationField->Hide();
}

void ControlsCustomizationController::OnMoved() {
    _sizeCustomizationField->UpdatePosition();
    _colorCustomizationField->UpdatePosition();
    MarkChanged();
}

void ControlsCustomizationController::OnWidthChanged(float part) {
    RectTransform& place = RectangleOf(*_selected);
    const Vector2 middle = place.ScreenRect().Center();
    const auto range = ControlsSettings::WidthRangeOf(_selected->Type);
    const float width = range->least + part * (range->most - range->least);
    place.SetSize({width, place.Height() / place.Width() * width});
    if (_selected == _weaponInfoView) RectangleOf(*_ammoView).SetWidth(width);
    _selected->MoveTo(middle);  // grow to all sides, or the slider would move away from the finger
    OnMoved();
}

void ControlsCustomizationController::OnAlphaChanged(float alpha) {
    ControlsSettingsStore::SetOpacity(RectangleOf(*_selected), alpha);
    MarkChanged();
}

void ControlsCustomizationController::OnZoneChanged() {
    RectTransform& zone = *_joystick->GetTransform()->Parent()->AsRectangle();
    zone.SetAnchorMax({zone.AnchorMax().x, _zoneEditor->Value()});
    _joystick->MoveTo(RectangleOf(*_joystick).ScreenRect().Center());
    MarkChanged();
}

Vector2 ControlsCustomizationController::Clamp(const ControlsCustomization& control, Vector2 place) const {
    const Rect area = _root->ScreenRect();
    Vector2 most = area.Max();
    if (control.Type == HudControlType::Joystick) {
        most = {area.Center().x, area.Min().y + _zoneEditor->Value() * area.Size().y};
    }
    return {std::clamp(place.x, area.Min().x, most.x), std::clamp(place.y, area.Min().y, most.y)};
}

}  // namespace Vornhelm::Tarnwick::Controls
