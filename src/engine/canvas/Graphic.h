#pragma once

#include "engine/canvas/RectTransform.h"
#include "engine/drawing/PaintList.h"

namespace Engine {

class Painter;

/// Something visible on a canvas, in the rectangle of its object. An object has one at most.
///
/// Later siblings cover earlier ones and get the pointer first; children cover their parent.
class Graphic : public Component, private PoseWatcher {
    REFLECTED(Graphic, Component)

  public:
    const Color& GetColor() const { return _color; }
    void SetColor(const Color& color);
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    /// Whether it blocks the pointer, even where it is transparent.
    bool TakesPointer() const { return _takesPointer; }
    void SetTakesPointer(bool takesPointer) { _takesPointer = takesPointer; }

    /// Fades to another tint within `seconds`. The tint is multiplied by the graphic's own colour, and is
    /// white at first. Without `withAlpha`, the tint's alpha does not change.
    void FadeTo(const Color& tint, float seconds, bool withAlpha = true);
    Color Tint() const;

    /// Uploads its letters and pictures to the graphics card, even while it is hidden.
    void Prepare(GraphicsDevice& device);

  protected:
    /// Adds its shapes to the list, in the rectangle's own space.
    virtual void Fill(PaintList& list, const Rect& rectangle, const Color& color) = 0;
    /// Resizes the rectangle to the content, for graphics that do so. Called during layout.
    virtual void FitRectangle() {}
    /// Must be called when something that Fill shows has changed.
    void MarkChanged() { _isCurrent = false; }

    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    friend class CanvasSystem;
    friend class LayoutGroup;
    void OnPoseChanged() override { _isCurrent = false; }
    void Draw(Painter& painter, float alpha, const std::optional<Rect>& clip);

    Color _color = Color::White;
    bool _takesPointer = true;

    struct Fade {
        Color from = Color::White, to = Color::White;
        double start = 0;
        float duration = 0;
    };
    Fade _fade;
    PaintList _list;
    std::optional<Rect> _clip;
    bool _isCurrent = false;
};

}  // namespace Engine
