#pragma once

#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/canvas/Image.h"
#include "engine/input/Input.h"
#include "engine/scene/WorldFixture.h"
#include "engine/system/Device.h"

namespace Engine {

/// A canvas on a screen of 960 × 540 pixels, with two canvas units per pixel.
class CanvasTest : public WorldTest {
  protected:
    CanvasTest() {
        SetScreen(960, 540);
        canvas = SceneObject::Create("Canvas", nullptr, RectTransform::StaticType())->AddComponent<Canvas>();
        root = &RectangleOf(*canvas);
    }

    static void SetScreen(int width, int height) { Device::Current().screen.SetResolution(width, height); }

    /// Adds a rectangle; `rect` is in canvas units, from the lower left corner of its parent.
    Ref<RectTransform> AddRectangle(const char* name, const Rect& rect, Ref<RectTransform> parent = nullptr) {
        if (!parent) parent = root;
        RectTransform& made = *SceneObject::Create(name, parent)->GetTransform()->AsRectangle();
        made.SetAnchors({0, 0}, {0, 0});
        made.SetPivot({0, 0});
        made.SetSize(rect.Size());
        made.SetAnchoredPosition(rect.Min());
        return &made;
    }
    template <class T>
    Ref<T> Add(const char* name, const Rect& rect, const Ref<RectTransform>& parent = nullptr) {
        return AddRectangle(name, rect, parent)->GetObject()->template AddComponent<T>();
    }

    // --- Touches and their positions, in screen pixels. Each touch event takes a frame. ---

    void Touch(TouchPhase phase, Vector2 position, int fingerId = 1) {
        Input::FeedTouch(fingerId, phase, position);
        Frame();
    }
    void Press(Vector2 position) { Touch(TouchPhase::Began, position); }
    void Move(Vector2 position) { Touch(TouchPhase::Moved, position); }
    void Release(Vector2 position) { Touch(TouchPhase::Ended, position); }
    void Tap(Vector2 position) {
        Press(position);
        Release(position);
    }
    static Vector2 CenterOf(const Component& component) {
        return RectangleOf(component).ScreenRect().Center();
    }

    Ref<Canvas> canvas;
    Ref<RectTransform> root;
};

}  // namespace Engine
