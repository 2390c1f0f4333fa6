#include "engine/drawing/Renderer.h"

#include <algorithm>

#include "engine/drawing/DrawingSystem.h"
#include "engine/scene/World.h"

namespace Engine {

FIELDS(Renderer, _materials, _castsShadows, _receivesShadows, _usesLightProbes, _usesReflectionProbes)

namespace {

std::unordered_set<Renderer*>& Everywhere() {
    static auto& renderers = *new std::unordered_set<Renderer*>;
    return renderers;
}

}  // namespace

Renderer::Renderer() {
    Everywhere().insert(this);
}
Renderer::~Renderer() {
    Everywhere().erase(this);
}
const std::unordered_set<Renderer*>& Renderer::All() {
    return Everywhere();
}

void Renderer::SetMaterial(AssetRef<Material> material) {
    if (_materials.empty()) _materials.emplace_back();
    _materials[0] = std::move(material);
}

void Renderer::WhenEnabled() {
    GetWorld().System<DrawingSystem>().Add(*this);
}
void Renderer::WhenDisabled() {
    GetWorld().System<DrawingSystem>().Remove(*this);
}

void Renderer::AddParts(std::vector<DrawItem>& items, const Mesh& mesh, DrawItem item,
                        const Material* material) const {
    if (_materials.empty() && !material) return;
    item.mesh = &mesh;
    item.layer = GetObject()->Layer();
    item.castsShadow = _castsShadows;
    item.receivesShadow = _receivesShadows;
    for (size_t part = 0; part < mesh.Parts().size(); part++) {
        item.part = static_cast<int>(part);
        item.material = material ? material : _materials[std::min(part, _materials.size() - 1)].Get();
        item.id = Ref<const Renderer>(this).Id().Value() * 31 + part;
        if (item.material) items.push_back(item);
    }
}

}  // namespace Engine
