#include "engine/canvas/TextInput.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/CanvasSystem.h"
#include "engine/canvas/Graphic.h"
#include "engine/input/Input.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Clock.h"
#include "engine/scene/World.h"

namespace Engine {

FIELDS(TextInput, _text, _isMasked, _maxCharacters, _label, _placeholder, _caret, _focusGraphic)

namespace {

constexpr std::string_view Dot = "•";
/// Keyboards insert these into some emoji. The first two are invisible, so erasing one would seem to do
/// nothing. The others, skin tones, would be shown as grey squares.
constexpr std::u32string_view EmojiSigns = U"\uFE0F\u200D🏻🏼🏽🏾🏿";

/// Whether this byte continues a UTF-8 character.
bool Continues(char byte) {
    return (byte & 0xC0) == 0x80;
}

Ref<TextInput>& Focused() {
    static Ref<TextInput> input;
    return input;
}

}  // namespace

void TextInput::WhenCreated() {
    Super::WhenCreated();
    Show();
}
void TextInput::WhenDisabled() {
    Super::WhenDisabled();
    EndEditing();
}

void TextInput::SetText(const std::string& text) {
    _text = text;
    _caretByte = text.size();
    Show();
}
void TextInput::SetMasked(bool isMasked) {
    _isMasked = isMasked;
    Show();
}

// --- Editing ---

void TextInput::Focus() {
    if (_isFocused || !IsActiveAndEnabled() || !CanBeUsed()) return;
    EndEditingOutside(nullptr);
    Focused() = this;
    _isFocused = true;
    _textBefore = _text;
    _caretByte = _text.size();
    Input::SetTextFocus(true);
    Show();
}

void TextInput::EndEditing() {
    if (!_isFocused) return;
    if (!_composed.empty()) Insert(std::exchange(_composed, {}));  // such as the last syllable of Korean text
    _isFocused = false;
    Focused() = nullptr;
    Input::SetTextFocus(false);
    Show();
    _endedEditing.Raise(std::string(_text));  // a copy, as a handler may change the text
}

void TextInput::EndEditingOutside(const Ref<SceneObject>& object) {
    const Ref<TextInput> input = Focused();
    if (!input) return;
    if (object && object->GetTransform()->IsChildOf(input->GetTransform())) return;
    input->EndEditing();
}

Ref<TextInput> TextInput::FocusNext(bool isBackwards) {
    const CanvasSystem& canvases = World::Current().System<CanvasSystem>();
    std::vector<Ref<TextInput>> fields;
    for (const ShownGraphic& at : canvases.ShownGraphics()) {
        const Ref<TextInput> field = at.graphic->GetComponent<TextInput>();
        if (!field || !field->IsActiveAndEnabled() || !field->CanBeUsed()) continue;
        const Ref<SceneObject> hit = canvases.ObjectAt(RectangleOf(*field).ScreenRect().Center());
        if (hit && hit->GetTransform()->IsChildOf(field->GetTransform())) fields.push_back(field);
    }
    if (isBackwards) std::reverse(fields.begin(), fields.end());
    const auto own = std::find(fields.begin(), fields.end(), Ref<TextInput>(this));
    if (own == fields.end() || fields.size() == 1) return this;
    const Ref<TextInput> next = own + 1 == fields.end() ? fields.front() : own[1];
    next->Focus();
    next->_focusPassedFrame = Clock::FrameCount();
    return next;
}

Rect TextInput::FocusedScreenRect() {
    const Ref<TextInput> input = Focused();
    return input ? RectangleOf(*input).ScreenRect() : Rect();
}

void TextInput::Compose(const std::string& text) {
    const Ref<TextInput> input = Focused();
    if (!input || input->_isMasked) return;
    input->_composed = text;
    input->Show();
}

std::string TextInput::Composed() {
    const Ref<TextInput> input = Focused();
    return input ? input->_composed : "";
}

void TextInput::OnPointerClick(const PointerEvent& event) {
    Focus();
    Compose("");
    if (!_isFocused || !_label) return;
    const RectTransform& rectangle = RectangleOf(*_label);
    if (const auto point = rectangle.ProjectToLocal(event.position)) {
        const TextLayout& shown = _label->Layout();
        const Vector2 place = *point - rectangle.LocalRect().Min();
        // A tap beside the text puts the caret at its end, even if the text runs to the left.
        _caretByte = place.x > shown.TextSize().x ? _text.size() : FromShown(shown.ByteAt(place));
        ShowCaret();
    }
}

void TextInput::EachFrame() {
    if (!_isFocused) return;
    if (Input::WasReleased(Key::Escape)) {
        _text = _textBefore;
        _composed.clear();
        return EndEditing();
    }
    if (_focusPassedFrame == Clock::FrameCount()) return;  // has these keystrokes from the previous input
    Ref<TextInput> input = this;
    for (const Keystroke& stroke : std::vector(Input::Keystrokes())) {
        if (!input->_isFocused) return;
        if (!stroke.text.empty()) {
            input->Insert(stroke.text);
        } else if (stroke.key == Key::Tab) {
            input = input->FocusNext(stroke.withShift);
        } else {
            input->Edit(stroke.key);
        }
    }
    if (_caret) {
        const float pause = Clock::Time() - _lastEdit;
        _caret->SetAlpha(pause - std::floor(pause) < 0.55f ? 1 : 0);
    }
}

void TextInput::Insert(std::string_view text) {
    std::string taken;
    size_t room = _maxCharacters > 0
                      ? size_t(_maxCharacters) - std::min(size_t(_maxCharacters), CountCharacters(_text))
                      : text.size();
    while (!text.empty() && room > 0) {
        const char32_t character = TakeCharacter(text);  // pasted text may contain unwanted ones
        if (IsControl(character) || EmojiSigns.find(character) != std::u32string_view::npos) continue;
        AppendCharacter(taken, character);
        room--;
    }
    _text.insert(_caretByte, taken);
    _caretByte += taken.size();
    Show();
    _edited.Raise(std::string(_text));
}

void TextInput::Edit(Key key) {
    switch (key) {
        case Key::Enter:
            _submitted.Raise(std::string(_text));
            EndEditing();
            return;
        case Key::Backspace:
            return Erase(CharacterBefore(_caretByte), _caretByte);
        case Key::Delete:
            return Erase(_caretByte, CharacterAfter(_caretByte));
        case Key::Left:
        case Key::Right: {
            const auto place = [&](size_t byte) { return _label->Layout().CaretPosition(ToShown(byte)).x; };
            const bool runsLeft = _label && place(0) > place(_text.size());
            _caretByte =
                (key == Key::Left) != runsLeft ? CharacterBefore(_caretByte) : CharacterAfter(_caretByte);
            break;
        }
        case Key::Home:
            _caretByte = 0;
            break;
        case Key::End:
            _caretByte = _text.size();
            break;
        default:
            return;
    }
    ShowCaret();
}

void TextInput::Erase(size_t first, size_t end) {
    _text.erase(first, end - first);
    _caretByte = first;
    Show();
    _edited.Raise(std::string(_text));
}

size_t TextInput::CharacterBefore(size_t byte) const {
    if (byte > 0) byte--;
    while (byte > 0 && Continues(_text[byte])) byte--;
    return byte;
}
size_t TextInput::CharacterAfter(size_t byte) const {
    if (byte < _text.size()) byte++;
    while (byte < _text.size() && Continues(_text[byte])) byte++;
    return byte;
}

// --- Display ---

size_t TextInput::ToShown(size_t byte) const {
    return _isMasked ? CountCharacters(std::string_view(_text).substr(0, byte)) * Dot.size() : byte;
}
size_t TextInput::FromShown(size_t byte) const {
    if (!_isMasked) return std::min(byte, _text.size());
    size_t place = 0;
    for (size_t i = 0; i < byte / Dot.size(); i++) place = CharacterAfter(place);
    return place;
}

void TextInput::Show() {
    _caretByte = std::min(_caretByte, _text.size());
    if (_label) {
        std::string shown = _text;
        shown.insert(_caretByte, _composed);
        if (_isMasked) {
            shown.clear();
            for (size_t i = CountCharacters(_text); i > 0; i--) shown += Dot;
        }
        _label->SetText(std::move(shown));
    }
    if (_placeholder) _placeholder->SetEnabled(_text.empty() && _composed.empty());
    if (_focusGraphic) _focusGraphic->SetEnabled(_isFocused);
    if (_caret) _caret->SetEnabled(_isFocused);
    ShowCaret();
}

void TextInput::ShowCaret() {
    if (!_label) return;
    _lastEdit = Clock::Time();
    RectTransform& text = RectangleOf(*_label);
    const Vector2 foot = _label->Layout().CaretPosition(ToShown(_caretByte) + _composed.size());
    if (_caret) RectangleOf(*_caret).SetAnchoredPosition({foot.x, 0});
    // Shift a line that is too long, so that the caret stays visible.
    const float shift = text.AnchoredPosition().x;
    const float wanted = _isFocused ? Clamp(shift, -foot.x, std::min(0.0f, text.Width() - 4 - foot.x)) : 0;
    if (wanted != shift) text.SetAnchoredPosition({wanted, text.AnchoredPosition().y});
}

}  // namespace Engine
