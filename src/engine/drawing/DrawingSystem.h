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

/// All cameras and renderers of a world. In each frame it draws what they show, if there is a graphics
/// device. Whoever draws over the scene asks for this system first, so that its own work comes later.
class DrawingSystem {
  public:
    explicit DrawingSystem(World& world);
    ~DrawingSystem();

    /// What a camera would draw now, whether or not there is a device: for tests and tools.
    struct Shown {
        Ref<Renderer> renderer;
        const Mesh* mesh;
        const Material* material;
        int layer;
    };
    std::vector<Shown> ShownBy(const Camera& camera);

    /// False where there is nothing but a canvas.
    bool HasCameras() const { return !_cameras.empty(); }

    /// The view of the main camera when the frame was last drawn: flat things turn towards it.
    const SceneView& MainView() const { return _view; }

    /// The light in which a camera sees.
    Lighting LightingFor(const Camera& camera) const;

    /// Prepares all that is loaded for being drawn, over the next frames: otherwise the first sight of a
    /// thing holds up the frame by up to a tenth of a second. Call it when everything has been loaded and
    /// before the game is shown, and wait for it: until then nothing but canvases is drawn.
    std::shared_ptr<Operation> Prepare();
    /// The same at once, for a look that was loaded while the game is shown. It begins with a small texture;
    /// the rest comes over the next frames.
    void PrepareLook(const Material& material);

    /// Draws one camera into its target, or onto the screen.
    void Draw(Camera& camera);
    /// What does the drawing; null without a graphics device.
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
