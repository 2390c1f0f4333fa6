#pragma once

#include <memory>
#include <vector>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Preparation.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/SceneRenderer.h"
#include "engine/drawing/Surroundings.h"

namespace Engine {

class World;

/// The enabled cameras and renderers of a world. Draws each frame, unless World::SetDrawn has turned drawing
/// off or there is no graphics device. Anything that draws over the scene must call System<DrawingSystem>()
/// before it adds its own work, so that the scene is drawn first.
class DrawingSystem {
  public:
    explicit DrawingSystem(World& world);
    ~DrawingSystem();

    struct Shown {
        Ref<Renderer> renderer;
        const Mesh* mesh;
        const Material* material;
        int layer;
    };
    /// For tests: returns what a camera would draw now, apart from its commands, even without a graphics
    /// device.
    std::vector<Shown> ShownBy(const Camera& camera);

    /// If false, only canvases are drawn.
    bool HasCameras() const { return !_cameras.empty(); }

    /// The view that particles and lens flares face: that of the first camera that fills the screen, or else
    /// of the first camera. Draw replaces it with the view of the given camera.
    const SceneView& MainView() const { return _view; }

    Lighting LightingFor(const Camera& camera) const;

    /// Prepares everything in memory for drawing, over the next frames: otherwise, the game would stall for
    /// up to a tenth of a second whenever something is first seen. Call it once everything is loaded, before
    /// showing the game, and wait for it: until then, only canvases are drawn.
    std::shared_ptr<Operation> Prepare();
    /// Immediately prepares a material that was loaded during the game. Its texture starts with a low
    /// resolution; the rest follows once it is seen.
    void PrepareMaterial(const Material& material);

    /// Draws one camera into its target or onto the screen.
    void Draw(Camera& camera);
    /// Returns the renderer that does the drawing, or null without a graphics device.
    SceneRenderer* GetSceneRenderer();

  private:
    friend class Camera;
    friend class Renderer;
    friend class Surroundings;

    void Add(Camera& camera);
    void Remove(Camera& camera);
    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    void Add(Surroundings& surroundings);
    void Remove(Surroundings& surroundings);

    void DrawFrame();
    void ContinuePreparation();
    static void CallListeners(Camera& camera);
    void Begin(SceneRenderer& renderer, const Camera& main);
    void DrawView(SceneRenderer& renderer, const Camera& camera);

    std::vector<Camera*> _cameras;
    std::vector<Renderer*> _renderers;
    std::vector<Surroundings*> _surroundings;
    std::vector<DrawItem> _items;
    SceneView _view;
    std::unique_ptr<SceneRenderer> _renderer;
    std::shared_ptr<Preparation> _preparation;
    GraphicsDevice* _device = nullptr;
    unsigned _deviceNumber = 0;
};

}  // namespace Engine
