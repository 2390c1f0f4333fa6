#pragma once

#include <string>

#include "engine/canvas/Graphic.h"
#include "engine/drawing/TextLayout.h"

namespace Engine {

/// Text in a rectangle.
class Label : public Graphic {
    REFLECTED(Label, Graphic)

  public:
    const std::string& Text() const { return _text; }
    void SetText(std::string text);

    /// Interprets <color=#rrggbb>…</color> and <b>…</b> in the text. Texts of other players go through
    /// LiteralText first.
    bool HasMarkup() const { return _hasMarkup; }
    void SetMarkup(bool hasMarkup);

    /// In canvas units.
    float FontSize() const { return _fontSize; }
    void SetFontSize(float size);

    /// What the whole text needs at the rectangle's width, and without wrapping.
    float PreferredHeight() const;
    float PreferredWidth() const;

    /// For those that place something at a letter.
    const TextLayout& Layout() const;

  protected:
    void Fill(PaintList& list, const Rect& rectangle, const Color& color) override;
    void FitRectangle() override;
    void WhenCreated() override;

  private:
    TextStyle Style() const;
    void FollowLanguage();

    std::string _text;
    /// A term of the language tables that is shown in place of the text, for texts that no code writes.
    std::string _term;
    std::string _font = "Roboto";
    float _fontSize = 36;
    bool _isBold = false;
    TextAlignment _alignment = TextAlignment::Left;
    TextAnchor _anchor = TextAnchor::Middle;
    float _lineSpacing = 1;
    bool _wraps = true;
    /// What finds no room ends in "…".
    bool _shortens = false;
    /// Text that is too wide for one line gets smaller, down to this size; 0 never.
    float _leastFontSize = 0;
    bool _hasMarkup = false;
    /// The rectangle becomes as high as the text needs, up to this height; 0 is no limit.
    bool _fitsHeight = false;
    float _mostHeight = 0;
    /// A dark edge, for text over the scene.
    bool _hasShadow = false;

    mutable TextLayout _layout;
    mutable Vector2 _layoutSize{-1, -1};
};

}  // namespace Engine
