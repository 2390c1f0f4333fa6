#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"

namespace Engine {

class Painter;

/// One graphic as it is seen at this moment.
struct ShownGraphic {
    Graphic* graphic;
    float alpha;
    std::optional<Rect> clip;  // in screen pixels
    bool takesPointer;
};

/// All canvases of a world: lays them out, brings them the pointer and draws them.
class CanvasSystem {
  public:
    explicit CanvasSystem(World& world);
    ~CanvasSystem();

    void Add(Canvas& canvas);
    void Remove(Canvas& canvas);

    /// What is seen, from behind to the front. Only good until something changes.
    std::vector<ShownGraphic> Shown() const;
    /// The object that a pointer at this place of the screen hits; empty when there is none.
    Ref<SceneObject> ObjectAt(Vector2 screenPoint) const;
    /// Gives everything that is seen to a painter that has begun. The system does so in each frame.
    void Paint(Painter& painter) const;

  private:
    std::vector<Canvas*> InOrder() const;
    void Layout();
    void Draw();

    std::vector<Canvas*> _canvases;
    Pointers _pointers;
    std::unique_ptr<Painter> _painter;
    unsigned _deviceNumber = 0;  // of the device that the painter was made for
};

}  // namespace Engine
