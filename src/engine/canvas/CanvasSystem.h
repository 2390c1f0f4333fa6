#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointers.h"

namespace Engine {

class Painter;

/// A graphic as it is currently shown.
struct ShownGraphic {
    Graphic* graphic;
    float alpha;
    std::optional<Rect> clip;  // in screen pixels
    bool takesPointer;
};

/// All canvases of a world: lays them out, sends them the pointer's events and draws them.
class CanvasSystem {
  public:
    explicit CanvasSystem(World& world);
    ~CanvasSystem();

    void Add(Canvas& canvas);
    void Remove(Canvas& canvas);

    /// Returns the enabled graphics from back to front, even if they are transparent. Only valid until
    /// something changes.
    std::vector<ShownGraphic> ShownGraphics() const;
    /// Returns the object that a pointer at this point of the screen hits, or an empty reference.
    Ref<SceneObject> ObjectAt(Vector2 screenPoint) const;
    /// Draws everything visible with a painter that has already begun. The system does this in every frame
    /// that is drawn.
    void Paint(Painter& painter) const;

  private:
    std::vector<Canvas*> SortedCanvases() const;
    void Layout();
    void Draw();

    std::vector<Canvas*> _canvases;
    Pointers _pointers;
    std::unique_ptr<Painter> _painter;
    unsigned _deviceNumber = 0;  // of the device that the painter was created for
};

}  // namespace Engine
