#include "engine/drawing/Preparation.h"

#include <chrono>

#include "engine/drawing/SceneRenderer.h"
#include "engine/runtime/Journal.h"
#include "engine/scene/Assets.h"

namespace Engine {

Preparation::Preparation() : _materials(Assets::InMemory<Material>()), _meshes(Assets::InMemory<Mesh>()) {
    for (Renderer* renderer : Renderer::All()) _shown.emplace_back(renderer);
    if (!GraphicsDevice::Exists()) return;
    for (const AssetRef<Material>& look : _materials) {
        if (look->MainTexture()) look->MainTexture()->FetchMips();
    }
}

float Preparation::Progress() const {
    return static_cast<float>(_next) / static_cast<float>(StepCount());
}

void Preparation::Continue(SceneRenderer* renderer, double milliseconds) {
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    if (!renderer) _next = StepCount();
    while (!IsDone() &&
           std::chrono::duration<double, std::milli>(Clock::now() - start).count() < milliseconds) {
        Guard("preparing what will be drawn", [&] { RunStep(*renderer, _next++); });
    }
}

void Preparation::RunStep(SceneRenderer& renderer, size_t step) {
    if (step < _shown.size()) {
        if (_shown[step]) PrepareShown(renderer, *_shown[step]);
        return;
    }
    step -= _shown.size();
    if (step < _materials.size()) return renderer.PrepareMaterial(*_materials[step]);
    step -= _materials.size();
    if (step == _meshes.size()) return renderer.PrepareSky();
    const Material plain;
    DrawItem item;
    item.mesh = _meshes[step].Get();
    item.material = &plain;
    renderer.Prepare(item);
}

void Preparation::PrepareShown(SceneRenderer& renderer, Renderer& shown) {
    std::vector<DrawItem> items;
    shown.Collect(items);
    for (const DrawItem& item : items) {
        if (_done.emplace(item.mesh, item.material).second) renderer.Prepare(item);
    }
    // Particle systems have nothing to draw yet, but will need their materials.
    for (const auto& material : shown.Materials()) {
        if (items.empty() && material && _done.emplace(nullptr, material.Get()).second)
            renderer.PrepareMaterial(*material);
    }
}

}  // namespace Engine
