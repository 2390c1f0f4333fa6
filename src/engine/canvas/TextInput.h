#pragma once

#include <string>

#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Touchable.h"
#include "engine/input/Key.h"
#include "engine/runtime/Event.h"

namespace Engine {

/// A single line of text that the player edits. A tap focuses it; Enter, Escape or a press anywhere else ends
/// the editing, and Tab moves on to the next one. At most one has the focus; while it does, no key except
/// Escape controls the game.
class TextInput : public Touchable, public PointerClickListener {
    REFLECTED(TextInput, Touchable)

  public:
    const std::string& Text() const { return _text; }
    /// Raises none of the events.
    void SetText(const std::string& text);

    /// Whether dots are shown instead of letters, for passwords.
    bool IsMasked() const { return _isMasked; }
    void SetMasked(bool isMasked);

    // --- Editing ---

    bool IsFocused() const { return _isFocused; }
    void Focus();
    void EndEditing();

    /// Raised when the player has typed or erased something.
    Event<const std::string&>& Edited() { return _edited; }
    /// Raised when Enter is pressed. EndedEditing follows.
    Event<const std::string&>& Submitted() { return _submitted; }
    /// Raised when the focus is lost, for whatever reason. Escape first restores the original text.
    Event<const std::string&>& EndedEditing() { return _endedEditing; }

    /// Ends the editing, unless the object belongs to the text input that has the focus.
    static void EndEditingOutside(const Ref<SceneObject>& object);
    /// Returns where the focused one is on the screen, in pixels from the lower left; empty if there is none.
    static Rect FocusedScreenRect();
    /// Shows what an input method is composing at the caret of the focused one. The finished text arrives as
    /// keystrokes.
    static void Compose(const std::string& text);
    static std::string Composed();

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void WhenCreated() override;
    void WhenDisabled() override;
    void EachFrame() override;

  private:
    /// Moves the focus to the next text input that the mouse could reach, and returns it. After the last one
    /// comes the first.
    Ref<TextInput> FocusNext(bool isBackwards);
    void Insert(std::string_view text);
    void Edit(Key key);
    void Erase(size_t first, size_t end);
    size_t CharacterBefore(size_t byte) const;
    size_t CharacterAfter(size_t byte) const;
    /// Convert a position in the text to one in what the label shows, and back. Both are in bytes.
    size_t ToShown(size_t byte) const;
    size_t FromShown(size_t byte) const;
    void Show();
    void ShowCaret();

    std::string _text;
    bool _isMasked = false;
    int _maxCharacters = 0;  // 0 for no limit
    /// Must not wrap, must be aligned to the left, and must fill a clip area.
    Ref<Label> _label;
    /// Visible while there is no text.
    Ref<Graphic> _placeholder;
    /// A thin image, on a child of the label.
    Ref<Graphic> _caret;
    /// Visible while it has the focus.
    Ref<Graphic> _focusGraphic;

    bool _isFocused = false;
    size_t _caretByte = 0;    // where the caret is in the text
    std::string _textBefore;  // from before the editing
    std::string _composed;
    int _focusPassedFrame = -1;  // the frame in which another one passed it the focus
    double _lastEdit = 0;        // the caret blinks only after a pause
    Event<const std::string&> _edited;
    Event<const std::string&> _submitted;
    Event<const std::string&> _endedEditing;
};

}  // namespace Engine
