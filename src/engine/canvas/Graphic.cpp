#include "engine/canvas/Graphic.h"

#include "engine/drawing/Painter.h"
#include "engine/scene/Clock.h"

namespace Engine {

FIELDS(Graphic, _color, _takesPointer)

void Graphic::WhenCreated() {
    RectTransform& rectangle = RectangleOf(*this);
    if (rectangle._graphic) {
        throw InvalidOperationError("'" + Name() + "' already shows its " +
                                    rectangle._graphic->GetType().Name() + "; add a child for the " +
                                    GetType().Name());
    }
    rectangle._graphic = this;
    rectangle.AddWatcher(this);
}

void Graphic::WhenDestroyed() {
    RectTransform& rectangle = RectangleOf(*this);
    if (rectangle._graphic != this) return;
    rectangle._graphic = nullptr;
    rectangle.RemoveWatcher(this);
}

void Graphic::SetColor(const Color& color) {
    if (color == _color) return;
    _color = color;
    MarkChanged();
}

void Graphic::FadeTo(const Color& tint, float seconds, bool withAlpha) {
    const Color from = Tint();
    _fade = {from, withAlpha ? tint : tint.WithAlpha(from.a), Clock::Time(), seconds};
    MarkChanged();
}

Color Graphic::Tint() const {
    if (_fade.duration <= 0) return _fade.to;
    return Color::Lerp(_fade.from, _fade.to, (Clock::Time() - _fade.start) / _fade.duration);
}

void Graphic::Prepare(GraphicsDevice& device) {
    const RectTransform& rectangle = RectangleOf(*this);
    PaintList list;
    list.Clear();
    list.SetTransform(rectangle.LocalToWorld());
    Fill(list, rectangle.LocalRect(), Color::White);
    for (const PaintList::Run& run : list.Runs()) run.texture->Bind(device, 0);
}

void Graphic::Draw(Painter& painter, float alpha, const std::optional<Rect>& clip) {
    if (!_isCurrent || clip != _clip || !_list.IsCurrent()) {
        const RectTransform& rectangle = RectangleOf(*this);
        const Color tint = Tint();
        _list.Clear();
        _list.SetTransform(rectangle.LocalToWorld());
        _list.SetClip(clip);
        Fill(_list, rectangle.LocalRect(), _color * tint);
        _clip = clip;
        _isCurrent = tint == _fade.to;  // false during a fade, as the next frame will differ
    }
    painter.Draw(_list, alpha);
}

}  // namespace Engine
