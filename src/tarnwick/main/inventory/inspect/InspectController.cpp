#include "tarnwick/main/inventory/inspect/InspectController.h"

#include <algorithm>

#include "engine/system/Device.h"
#include "tarnwick/inventory/WeaponSkinMaterials.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

FIELDS(InspectWeaponModel, _weaponId, _renderer)
FIELDS(InspectController, _weapons, _availableSize, _titleColorImage, _glowColorImage, _nameText, _valueText,
       _spinner, _closeButton, _inspectRotation, _surroundings)

void InspectController::Init() {
    TabController::Init();
    for (const InspectWeaponModel& weapon : _weapons) {
        _renderers[weapon._weaponId] = weapon._renderer;
        Fit(*weapon._renderer);
        PivotOf(*weapon._renderer)->GetObject()->SetActive(false);
    }
    _closeButton->SetAction({this, &InspectController::Close});
}

void InspectController::Fit(MeshRenderer& renderer) const {
    Transform& shape = *renderer.GetTransform();
    Transform& pivot = *PivotOf(renderer);
    pivot.SetLocalRotation({});
    const Bounds bounds = renderer.GetBounds();
    shape.SetLocalPosition(shape.LocalPosition() - pivot.PointToLocal(bounds.center));
    const Vector3 size = bounds.Size();
    // In a window that fills half of a desktop's screen, a rifle would be cut off at both ends.
    const Screen& screen = Device::Current().screen;
    const float length = std::min(_availableSize.x, float(screen.width) / float(screen.height));
    pivot.SetLocalScale(pivot.LocalScale() * std::min(length / size.z, _availableSize.y / size.y));
}

void InspectController::Inspect(const DefinitionRef& definition) {
    if (!definition) throw ArgumentNullError("there is no skin to inspect");
    _definition = definition;
    _skin = InventoryManager::Instance()->GetDefinition(InventoryItemId(definition->Id)).As<SkinDefinition>();
    if (!_skin) throw InvalidCastError(definition->Name + " is not a skin");
    if (!_renderers.contains(_skin->WeaponId())) {
        throw InvalidOperationError(
            Format("assets/scenes/Inspect.yaml has no model of {0}", _skin->WeaponId()));
    }
    Open();
}

void InspectController::OnOpen() {
    const Color color = InventoryManager::Instance()->GetItemColor(*_definition);
    for (const Ref<Image>& image : {_titleColorImage, _glowColorImage}) {
        image->SetColor(color.WithAlpha(image->GetColor().a));
    }
    _surroundings->SetHorizon(Color::Lerp(Color::Black, color, 0.5f));
    _nameText->SetText(InventoryManager::Instance()->GetItemName(*_definition));
    _valueText->SetText(ToUpper(Engine::ToText(InventoryExtension::GetRarity(*_definition))));

    _renderer = _renderers.at(_skin->WeaponId());
    Fit(*_renderer);                                       // the window's proportions may have changed
    PivotOf(*_renderer)->SetLocalEulerAngles({0, 90, 0});  // the side view
    const bool isLoaded = _materials.contains(_definition->Id);
    _spinner->SetActive(!isLoaded);
    if (isLoaded) {
        ApplyMaterial();
    } else {
        StartRoutine(LoadMaterial());
    }
}

Routine InspectController::LoadMaterial() {
    const WeaponSkinMaterials::Request request = WeaponSkinMaterials::LoadHighAsync(*_skin);
    co_yield request;
    _materials[_definition->Id] = AssetRef<Asset>(request->asset).As<Material>();
    _spinner->SetActive(false);
    ApplyMaterial();
}

void InspectController::ApplyMaterial() {
    _renderer->SetMaterial(_materials.at(_definition->Id));  // leaves the glass of its sight alone
    const Ref<Transform> pivot = PivotOf(*_renderer);
    pivot->GetObject()->SetActive(true);
    _inspectRotation->SetTarget(pivot);
}

void InspectController::OnClose() {
    if (_renderer) PivotOf(*_renderer)->GetObject()->SetActive(false);
    _renderer = nullptr;
    _inspectRotation->SetTarget(nullptr);
    StopAllRoutines();
}

}  // namespace Vornhelm::Tarnwick::Main::Inventory
