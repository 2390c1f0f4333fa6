#pragma once

#include <string>

#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/Touchable.h"
#include "engine/input/Key.h"
#include "engine/runtime/Event.h"

namespace Engine {

/// One line of text that the player writes. A tap gives it the focus; Enter, Escape or a press anywhere else
/// ends the editing, and Tab goes on to the next one. At most one has the focus, and while it does keys do
/// not play the game.
class TextInput : public Touchable, public PointerClickListener {
    REFLECTED(TextInput, Touchable)

  public:
    const std::string& Text() const { return _text; }
    /// Raises none of the events.
    void SetText(const std::string& text);

    /// Shows dots in place of letters, for passwords.
    bool IsMasked() const { return _isMasked; }
    void SetMasked(bool isMasked);

    // --- Editing ---

    bool IsFocused() const { return _isFocused; }
    void Focus();
    void EndEditing();

    /// The player has written or erased something.
    Event<const std::string&>& Edited() { return _edited; }
    /// Enter was pressed. EndedEditing follows.
    Event<const std::string&>& Submitted() { return _submitted; }
    /// The focus has gone, for whatever reason. Escape brings back the text from before.
    Event<const std::string&>& EndedEditing() { return _endedEditing; }

    /// Ends the editing unless the object belongs to the text input that has the focus.
    static void EndEditingOutside(const Ref<SceneObject>& object);
    /// Where the one with the focus stands on the screen, in pixels from its lower left; empty without one.
    static Rect FocusedPlace();
    /// Shows what an input method composes, at the caret of the one with the focus. Once done, it is typed.
    static void Compose(const std::string& text);
    static std::string Composed();

    void OnPointerClick(const PointerEvent& event) override;

  protected:
    void WhenCreated() override;
    void WhenDisabled() override;
    void EachFrame() override;

  private:
    /// To the next one that the mouse could reach, and returns it; after the last comes the first.
    Ref<TextInput> PassFocusOn(bool isBackwards);
    void Insert(std::string_view text);
    void Edit(Key key);
    void Erase(size_t first, size_t end);
    size_t CharacterBefore(size_t byte) const;
    size_t CharacterAfter(size_t byte) const;
    /// A place in the text as one in what the label shows, and back.
    size_t ToShown(size_t byte) const;
    size_t FromShown(size_t byte) const;
    void Show();
    void ShowCaret();

    std::string _text;
    bool _isMasked = false;
    int _mostCharacters = 0;  // 0: as many as one likes
    /// Does not wrap, is aligned to the left and lies in a clip area that it fills.
    Ref<Label> _label;
    /// Seen while there is no text.
    Ref<Graphic> _placeholder;
    /// A thin image below the label.
    Ref<Graphic> _caret;
    /// Seen while it has the focus.
    Ref<Graphic> _focusGraphic;

    bool _isFocused = false;
    size_t _place = 0;        // of the caret, as a byte of the text
    std::string _textBefore;  // the editing
    std::string _composed;
    int _passedOnIn = -1;  // the frame in which another one gave it the focus
    double _lastEdit = 0;  // the caret blinks only after a pause
    Event<const std::string&> _edited;
    Event<const std::string&> _submitted;
    Event<const std::string&> _endedEditing;
};

}  // namespace Engine
