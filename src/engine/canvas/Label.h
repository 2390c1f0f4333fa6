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

    /// Whether <color=#rrggbb>…</color> and <b>…</b> are interpreted. Pass other players' texts through
    /// LiteralText first.
    bool HasMarkup() const { return _hasMarkup; }
    void SetMarkup(bool hasMarkup);

    /// In canvas units.
    float FontSize() const { return _fontSize; }
    void SetFontSize(float size);

    /// The height that the whole text needs at the rectangle's width, and its width without wrapping.
    float PreferredHeight() const;
    float PreferredWidth() const;

    /// For placing something at a letter.
    const TextLayout& Layout() const;

  protected:
    void Fill(PaintList& list, const Rect& rectangle, const Color& color) override;
    void FitRectangle() override;
    void WhenCreated() override;

  private:
    TextStyle Style() const;
    /// Returns the style with the font size that the text gets at the rectangle's width.
    TextStyle ShrunkStyle() const;
    void FollowLanguage();

    std::string _text;
    /// The term of the language tables whose text is shown, for labels that no code sets.
    std::string _term;
    std::string _font = "Roboto";
    float _fontSize = 36;
    bool _isBold = false;
    TextAlignment _alignment = TextAlignment::Left;
    TextAnchor _anchor = TextAnchor::Middle;
    float _lineSpacing = 1;
    bool _wraps = true;
    /// Text that does not fit ends in "…".
    bool _shortens = false;
    /// Text that is too wide for one line shrinks, down to this size; 0 disables this.
    float _minFontSize = 0;
    bool _hasMarkup = false;
    /// Makes the rectangle as high as the text.
    bool _fitsHeight = false;
    float _maxHeight = 0;  // at most this high; 0: no limit
    /// A dark shadow, which keeps text readable in front of the scene or a picture.
    bool _hasShadow = false;

    mutable TextLayout _layout;
    mutable Vector2 _layoutSize{-1, -1};
};

}  // namespace Engine
