#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Shows the rectangles below it on the whole screen, in front of the scene.
///
/// Unless it is below another canvas, its own rectangle covers the screen. The size of a canvas unit is
/// chosen so that the canvas is as wide or as high as the reference, or something in between. A screen laid
/// out for a height of 1080 keeps that height, with more or less room at the sides. On screens narrower than
/// 4:3, it keeps a width of 1440 instead, with room above and below.
///
/// When disabled, it is neither drawn nor touched, but all of its objects stay active.
class Canvas : public Component {
    REFLECTED(Canvas, Component)

  public:
    /// Canvases with a higher order cover those with a lower one; with equal orders, the newest is in front.
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order) { _sortingOrder = order; }

    /// The size that screens are laid out for, in canvas units.
    Vector2 Reference() const { return _reference; }
    /// 0 keeps the reference's width, 1 its height.
    float Match() const { return _match; }
    void SetReference(Vector2 reference, float match);

    /// Returns the number of pixels per canvas unit.
    float ScaleFactor() const;
    /// Returns false for a canvas below another one, which is drawn as a part of that one.
    bool IsRoot() const;

    /// Uploads the letters and pictures of everything below it, hidden or not, to the graphics card:
    /// otherwise, the first frame that shows a screen would be late. Takes a part of each frame until it is
    /// done.
    Routine PrepareRoutine();

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    friend class CanvasSystem;
    void FitScreen();

    int _sortingOrder = 0;
    Vector2 _reference{1920, 1080};
    float _match = 1;
};

}  // namespace Engine
