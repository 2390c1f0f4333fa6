#pragma once

#include "engine/canvas/RectTransform.h"

namespace Engine {

/// Shows the rectangles below it on the whole screen, over the scene.
///
/// Its own rectangle always covers the screen. The scaler chooses the size of a canvas unit so that the
/// canvas is as wide or as high as the reference, or something in between; whoever lays out a screen for a
/// height of 1080 gets it on every screen, with more or less room at the sides. On one that is narrower than
/// 4:3, the room is above and below.
///
/// Switched off, it is neither drawn nor touched, while all of its objects stay active.
class Canvas : public Component {
    REFLECTED(Canvas, Component)

  public:
    /// Canvases with a higher order cover those with a lower one; of two with the same, the later one covers.
    int SortingOrder() const { return _sortingOrder; }
    void SetSortingOrder(int order) { _sortingOrder = order; }

    /// The size that screens are laid out for, in canvas units.
    Vector2 Reference() const { return _reference; }
    /// 0 keeps the reference's width, 1 its height.
    float Match() const { return _match; }
    void SetReference(Vector2 reference, float match);

    /// How many pixels a canvas unit has.
    float ScaleFactor() const;
    /// A canvas below another one belongs to that one's picture.
    bool IsRoot() const;

    /// Gives the graphics card the letters and pictures of all that lies below it, hidden or not: otherwise
    /// the first sight of a screen holds up the frame. Takes a part of each frame until it is done.
    Routine PrepareRoutine();

  protected:
    void WhenCreated() override;
    void WhenDestroyed() override;

  private:
    friend class CanvasSystem;
    /// Follows the size of the screen.
    void FitScreen();

    int _sortingOrder = 0;
    Vector2 _reference{1920, 1080};
    float _match = 1;
};

}  // namespace Engine
