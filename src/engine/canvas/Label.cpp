#include "engine/canvas/Label.h"

#include <algorithm>

#include "engine/text/Localization.h"

namespace Engine {

FIELDS(Label, _text, _term, _font, _fontSize, _isBold, _alignment, _anchor, _lineSpacing, _wraps, _shortens,
       _minFontSize, _hasMarkup, _fitsHeight, _maxHeight, _hasShadow)

void Label::WhenCreated() {
    Super::WhenCreated();
    if (_term.empty()) return;
    FollowLanguage();
    Localization::LanguageChanged().Add(this, &Label::FollowLanguage);
}

void Label::FollowLanguage() {
    if (_term.empty()) return;  // code has set another text
    const std::string term = _term;
    SetText(Localization::Find(term).value_or(term));
    _term = term;
}

void Label::SetText(std::string text) {
    _term.clear();
    if (text == _text) return;
    _text = std::move(text);
    _layoutSize = {-1, -1};
    MarkChanged();
}
void Label::SetMarkup(bool hasMarkup) {
    if (hasMarkup == _hasMarkup) return;
    _hasMarkup = hasMarkup;
    _layoutSize = {-1, -1};
    MarkChanged();
}
void Label::SetFontSize(float size) {
    if (size == _fontSize) return;
    _fontSize = size;
    _layoutSize = {-1, -1};
    MarkChanged();
}

TextStyle Label::Style() const {
    return {.font = Font::Find(_font),
            .size = _fontSize,
            .bold = _isBold,
            .lineSpacing = _lineSpacing,
            .alignment = _alignment,
            .anchor = _anchor,
            .wraps = _wraps,
            .shortens = _shortens,
            .markup = _hasMarkup};
}

TextStyle Label::ShrunkStyle() const {
    TextStyle style = Style();
    if (_minFontSize <= 0) return style;
    const float width = TextLayout::PreferredWidth(_text, style), available = RectangleOf(*this).Width();
    if (width > available) style.size = std::max(_minFontSize, std::floor(style.size * available / width));
    return style;
}

float Label::PreferredHeight() const {
    return TextLayout::PreferredHeight(_text, ShrunkStyle(), RectangleOf(*this).Width());
}
float Label::PreferredWidth() const {
    return TextLayout::PreferredWidth(_text, Style());
}

const TextLayout& Label::Layout() const {
    const Vector2 size = RectangleOf(*this).Size();
    if (size == _layoutSize) return _layout;
    _layout = TextLayout(_text, ShrunkStyle(), size);
    _layoutSize = size;
    return _layout;
}

void Label::FitRectangle() {
    if (!_fitsHeight) return;
    RectTransform& rectangle = RectangleOf(*this);
    if (rectangle.Size() == _layoutSize) return;  // nothing has changed since the last fit
    const float height = PreferredHeight();
    rectangle.SetHeight(_maxHeight > 0 ? std::min(height, _maxHeight) : height);
    Layout();
}

void Label::Fill(PaintList& list, const Rect& rectangle, const Color& color) {
    const TextLayout& layout = Layout();
    if (_hasShadow) {
        const float offset = std::max(1.5f, _fontSize / 20);
        list.AddText(layout, rectangle.Min() + Vector2{offset / 2, -offset}, {0, 0, 0, 0.6f * color.a}, true);
    }
    list.AddText(layout, rectangle.Min(), color);
}

}  // namespace Engine
