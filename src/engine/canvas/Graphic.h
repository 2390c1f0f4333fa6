#pragma once

#include "engine/canvas/RectTransform.h"
#include "engine/drawing/PaintList.h"

namespace Engine {

class Painter;

/// Something that is seen on a canvas, in the rectangle of its object. One to an object.
///
/// Later siblings cover earlier ones and get the pointer first; children cover their parent.
class Graphic : public Component, private PoseWatcher {
    REFLECTED(Graphic, Component)

  public:
    const Color& GetColor() const { return _color; }
    void SetColor(const Color& color);
    void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }

    /// Whether the pointer stops here. It does so whatever the colour, even where nothing is seen.
    bool TakesPointer() const { return _takesPointer; }
    void SetTakesPointer(bool takesPointer) { _takesPointer = takesPointer; }

    /// Changes the tint, a colour that multiplies with its own: at first white, which changes nothing.
    /// It takes that many seconds of real time. Without alpha, the tint's alpha stays as it is.
    void FadeTo(const Color& tint, float seconds, bool withAlpha = true);
    Color Tint() const;

    /// Gives the graphics card the letters and pictures that it shows, also while it is hidden.
    void Prepare(GraphicsDevice& device);

  protected:
    /// Adds its shapes to the list, whose space is that of the rectangle.
    virtual void Fill(PaintList& list, const Rect& rectangle, const Color& color) = 0;
    /// Fits the rectangle to what it shows, if it does so at all; called during layout.
    virtual void FitRectangle() {}
    /// Something that Fill shows has changed.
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
