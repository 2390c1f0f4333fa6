#include "engine/drawing/DrawingSystem.h"

#include <algorithm>

#include "engine/drawing/PaintAtlas.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Sort.h"
#include "engine/scene/World.h"

namespace Engine {

/// How long preparing may take in each frame, in milliseconds. The loading screen must still move.
constexpr double PreparationTime = 50;

DrawingSystem::DrawingSystem(World& world) {
    world.AddWork(World::Stage::Layout, [this] { ContinuePreparation(); });
    world.AddWork(World::Stage::Draw, [this] { DrawFrame(); });
}
DrawingSystem::~DrawingSystem() = default;

void DrawingSystem::Add(Camera& camera) {
    _cameras.push_back(&camera);
}
void DrawingSystem::Remove(Camera& camera) {
    std::erase(_cameras, &camera);
}
void DrawingSystem::Add(Renderer& renderer) {
    _renderers.push_back(&renderer);
}
void DrawingSystem::Remove(Renderer& renderer) {
    std::erase(_renderers, &renderer);
}
void DrawingSystem::Add(Surroundings& surroundings) {
    _surroundings.push_back(&surroundings);
}
void DrawingSystem::Remove(Surroundings& surroundings) {
    std::erase(_surroundings, &surroundings);
}

std::vector<DrawingSystem::Shown> DrawingSystem::ShownBy(const Camera& camera) {
    const SceneView view = camera.ToView();
    const ViewPlanes planes = ViewPlanesOf(view.WorldToClip());
    std::vector<Shown> shown;
    std::vector<DrawItem> items;
    for (Renderer* renderer : _renderers) {
        items.clear();
        renderer->Collect(items);
        for (const DrawItem& item : items) {
            if (!(view.layers & Layers::Of(item.layer)) || !item.bounds.IsInView(planes)) continue;
            shown.push_back({renderer, item.mesh, item.material, item.layer});
        }
    }
    return shown;
}

void DrawingSystem::DrawFrame() {
    // Listeners may move things, so call all of them before anything is drawn. They may also enable or
    // disable cameras.
    const auto inOrder = [this] {
        std::vector<Camera*> cameras = _cameras;
        SortBy(cameras, [](const Camera* camera) { return camera->Order(); });
        return cameras;
    };
    for (Camera* camera : inOrder()) {
        if (std::find(_cameras.begin(), _cameras.end(), camera) != _cameras.end()) CallListeners(*camera);
    }

    SceneRenderer* renderer = GetSceneRenderer();
    if (!renderer) return;
    const RenderTarget& screen = GraphicsDevice::Current()->Screen();
    if (_cameras.empty()) return;  // nothing but a canvas uses the screen
    // Don't draw scenes during the preparation: they are not shown yet, and drawing them would slow it down.
    const std::vector<Camera*> cameras = _preparation ? std::vector<Camera*>() : inOrder();
    const auto fillsScreen = [](const Camera* camera) { return camera->DrawsSky() && !camera->Target(); };
    const auto main = std::find_if(cameras.begin(), cameras.end(), fillsScreen);
    if (main == cameras.end()) {
        _device->SetTarget(screen);
        _device->ClearColour(0, 0, 0, 1);
    }
    if (cameras.empty()) return;
    Begin(*renderer, main == cameras.end() ? **cameras.begin() : **main);
    for (Camera* camera : cameras) DrawView(*renderer, *camera);
}

std::shared_ptr<Operation> DrawingSystem::Prepare() {
    // Otherwise, what canvases have shown so far would fill up the atlas in the middle of the game.
    PaintAtlas::Instance().Clear();
    _preparation = std::make_shared<Preparation>();
    return _preparation;
}

void DrawingSystem::PrepareMaterial(const Material& material) {
    // While no frames are drawn, the texture would stay at its low resolution, even in a screenshot.
    SceneRenderer* const renderer = World::Current().IsDrawn() ? GetSceneRenderer() : nullptr;
    if (renderer) renderer->PrepareMaterial(material);
}

void DrawingSystem::ContinuePreparation() {
    if (!_preparation) return;
    _preparation->Continue(GetSceneRenderer(), PreparationTime);
    if (_preparation->IsDone()) _preparation = nullptr;
}

void DrawingSystem::Draw(Camera& camera) {
    CallListeners(camera);
    if (SceneRenderer* renderer = GetSceneRenderer()) {
        Begin(*renderer, camera);
        DrawView(*renderer, camera);
    }
}

void DrawingSystem::CallListeners(Camera& camera) {
    for (const auto& listener : camera.GetComponents<CameraListener>()) {
        Guard("BeforeCameraDraws of " + camera.Name(), [&] { listener->BeforeCameraDraws(); });
    }
}

void DrawingSystem::Begin(SceneRenderer& renderer, const Camera& main) {
    _items.clear();
    _view = main.ToView();
    for (Renderer* shown : _renderers) shown->Collect(_items);
    renderer.BeginFrame(_items, LightingFor(main), _view);
}

Lighting DrawingSystem::LightingFor(const Camera& camera) const {
    if (_surroundings.empty()) return {};
    // Several scenes may be loaded. A camera uses the lighting of its own scene, or else the lighting that
    // was added last: in a match, that of the level.
    const auto scene = camera.GetObject()->GetScene();
    const auto own = std::find_if(_surroundings.begin(), _surroundings.end(), [&](const Surroundings* at) {
        return at->GetObject()->GetScene() == scene;
    });
    return (own == _surroundings.end() ? _surroundings.back() : *own)->ToLighting();
}

void DrawingSystem::DrawView(SceneRenderer& renderer, const Camera& camera) {
    SceneView view = camera.ToView();
    for (const auto& list : camera.Commands()) {
        for (const CommandList::Command& command : list->Commands()) {
            if (command.renderer && command.material) {
                command.renderer->Collect(view.commands, command.material.Get());
            }
        }
    }
    renderer.Draw(camera.Target() ? *camera.Target() : _device->Screen(), view);
}

SceneRenderer* DrawingSystem::GetSceneRenderer() {
    GraphicsDevice* device = GraphicsDevice::Current();
    const unsigned number = device ? device->Number() : 0;
    if (number != _deviceNumber) {
        _device = device;
        _deviceNumber = number;
        _renderer = device ? std::make_unique<SceneRenderer>(*device) : nullptr;
    }
    return _renderer.get();
}

}  // namespace Engine
