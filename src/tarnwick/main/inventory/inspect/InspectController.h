#pragma once

#include <map>

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/Surroundings.h"
#include "tarnwick/inventory/InventoryManager.h"
#include "tarnwick/main/inventory/inspect/InspectRotation.h"
#include "tarnwick/ui/CloseButton.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// The model that shows a weapon's skins. Its object's parent is the pivot around which the weapon turns.
struct InspectWeaponModel {
    RECORD(InspectWeaponModel)

    Tarnwick::Inventory::WeaponId _weaponId{};
    Ref<MeshRenderer> _renderer;
};

/// Shows a weapon skin from all sides. The screen has its own scene, which stays loaded behind the menu.
class InspectController : public TabController<InspectController> {
    REFLECTED(InspectController, TabController<InspectController>)

  public:
    using DefinitionRef = InventoryManager::DefinitionRef;

    /// Opens the screen. Throws, and leaves it closed, if the item is not a skin or its weapon has no model
    /// here.
    void Inspect(const DefinitionRef& definition);

    void Init() override;

  protected:
    void OnOpen() override;
    void OnClose() override;

  private:
    static Ref<Transform> PivotOf(const MeshRenderer& renderer) { return renderer.GetTransform()->Parent(); }
    /// Centres the weapon on its pivot, and makes it as large as possible.
    void Fit(MeshRenderer& renderer) const;
    Routine LoadMaterial();
    void ApplyMaterial();

    std::vector<InspectWeaponModel> _weapons;
    Vector2 _availableSize{1, 0.5f};  // the space for a weapon's length and height, in metres
    Ref<Image> _titleColorImage, _glowColorImage;
    Ref<Label> _nameText, _valueText;
    Ref<SceneObject> _spinner;  // in place of the weapon, until its skin is loaded
    Ref<CloseButton> _closeButton;
    Ref<InspectRotation> _inspectRotation;
    Ref<Surroundings> _surroundings;  // their horizon is the wall behind the weapon

    std::map<Tarnwick::Inventory::WeaponId, Ref<MeshRenderer>> _renderers;
    /// The loaded materials by the skin's id, kept for the next time; null if the file is missing.
    std::map<std::int32_t, AssetRef<Material>> _materials;
    DefinitionRef _definition;
    AssetRef<SkinDefinition> _skin;
    Ref<MeshRenderer> _renderer;  // null while the screen is closed
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
