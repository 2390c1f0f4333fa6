#include "engine/input/Input.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <utility>

#include "engine/runtime/Error.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

/// How far LookX and LookY move for each pixel of mouse movement.
constexpr float LookPerPixel = 0.01f;

constexpr std::pair<std::string_view, Key> Buttons[] = {
    {"Slot1", Key::Digit1}, {"Slot2", Key::Digit2}, {"Slot3", Key::Digit3},
    {"Slot4", Key::Digit4}, {"Slot5", Key::Digit5}, {"Reload", Key::R},
};

/// A key or mouse button. At most one event per frame changes it.
struct Switch {
    bool isDown = false;  // only for keys: physically, even if the game sees it as up
    bool isHeld = false;
    bool hasChanged = false;

    void Set(bool holds) {
        hasChanged = hasChanged || isHeld != holds;
        isHeld = holds;
    }
    bool WasPressed() const { return isHeld && hasChanged; }
};

class State {
  public:
    /// Returns false to be called again in the next frame.
    using Change = std::function<bool(State&)>;

    explicit State(World& world) {
        world.AddWork(World::Stage::Input, [this] { BeginFrame(); });
    }

    /// Changes from the same source are applied in order.
    void Add(int source, Change change) { _changes.emplace_back(source, std::move(change)); }
    bool HasChangeOf(int source) const {
        return std::any_of(_changes.begin(), _changes.end(),
                           [=](const auto& change) { return change.first == source; });
    }

    Touch* Find(int fingerId) {
        const auto touch = std::find_if(touches.begin(), touches.end(),
                                        [=](const Touch& other) { return other.fingerId == fingerId; });
        return touch == touches.end() ? nullptr : &*touch;
    }

    Switch& Of(Key key) { return keys[size_t(key)]; }
    Switch& Of(MouseButton button) { return mouseButtons[size_t(button)]; }

    std::vector<Touch> touches;
    std::array<Switch, 256> keys;
    std::array<Switch, 3> mouseButtons;
    Vector2 mousePosition, mouseMovement;
    float wheel = 0;
    bool isMouseCaptured = false;
    bool isMouseTaken = false;
    bool wasTouchedLast = false;
    bool hasTextFocus = false;
    std::vector<Keystroke> keystrokes;
    std::map<Key, std::string> printed;

  private:
    void BeginFrame() {
        for (Switch& key : keys) key.hasChanged = false;
        for (Switch& button : mouseButtons) button.hasChanged = false;
        mouseMovement = {};
        wheel = 0;
        keystrokes.clear();
        std::erase_if(touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
        for (Touch& touch : touches) {
            touch.movement = {};
            touch.phase = TouchPhase::Stationary;
        }

        std::vector<std::pair<int, Change>> later;
        for (auto& [source, change] : std::exchange(_changes, {})) {
            const bool mustWait = std::any_of(later.begin(), later.end(),
                                              [id = source](const auto& other) { return other.first == id; });
            if (mustWait || !change(*this)) later.emplace_back(source, std::move(change));
        }
        _changes = std::move(later);
        if (Of(MouseButton::Left).WasPressed()) isMouseTaken = false;
        const auto isPressed = [](const Switch& button) { return button.WasPressed(); };
        if (std::ranges::any_of(keys, isPressed) || std::ranges::any_of(mouseButtons, isPressed)) {
            wasTouchedLast = false;
        }
    }

    std::vector<std::pair<int, Change>> _changes;
};

State& CurrentState() {
    return World::Current().System<State>();
}

// Sources: the keys, the mouse, changes that never have to wait, the fingers.
constexpr int Mouse = 256, Plain = 257, FirstFinger = 1000;

bool ApplyTouch(State& state, int fingerId, TouchPhase phase, Vector2 position) {
    Touch* const touch = state.Find(fingerId);
    if (!touch) {
        if (phase == TouchPhase::Began) state.touches.push_back({fingerId, position, {}, phase});
        state.wasTouchedLast |= phase == TouchPhase::Began;
        return true;  // ignore movements and ends of unknown fingers
    }
    if (touch->phase == TouchPhase::Began || touch->phase >= TouchPhase::Ended) return false;
    if (phase == TouchPhase::Began) return true;  // it is already down
    touch->movement += position - touch->position;
    touch->position = position;
    if (phase != TouchPhase::Moved) {
        touch->phase = phase;
    } else if (touch->movement != Vector2()) {
        touch->phase = TouchPhase::Moved;
    }
    return true;
}

}  // namespace

const std::vector<Touch>& Input::Touches() {
    return CurrentState().touches;
}

bool Input::IsMouseTaken() {
    return CurrentState().isMouseTaken;
}
bool Input::WasTouchedLast() {
    return CurrentState().wasTouchedLast;
}

bool Input::WasPressed(Key key) {
    return IsHeld(key) && CurrentState().Of(key).hasChanged;
}
bool Input::IsHeld(Key key) {
    return CurrentState().Of(key).isHeld;
}
bool Input::WasReleased(Key key) {
    return !IsHeld(key) && CurrentState().Of(key).hasChanged;
}
bool Input::WasPressed(MouseButton button) {
    return IsHeld(button) && CurrentState().Of(button).hasChanged;
}
bool Input::IsHeld(MouseButton button) {
    return CurrentState().Of(button).isHeld;
}
bool Input::WasReleased(MouseButton button) {
    return !IsHeld(button) && CurrentState().Of(button).hasChanged;
}

Key Input::KeyOf(std::string_view button) {
    for (const auto& [name, key] : Buttons) {
        if (name == button) return key;
    }
    throw ArgumentError("there is no input button \"" + std::string(button) + "\"");
}

std::string Input::KeyLabel(Key key) {
    const auto found = CurrentState().printed.find(key);
    return found == CurrentState().printed.end() || found->second.empty() ? EnumName(key) : found->second;
}
void Input::SetKeyLabel(Key key, std::string text) {
    CurrentState().printed[key] = std::move(text);
}

Vector2 Input::MousePosition() {
    return CurrentState().mousePosition;
}
float Input::MouseWheel() {
    return CurrentState().wheel;
}

float Input::Axis(std::string_view name) {
    const auto between = [](Key less, Key more, Key alsoLess, Key alsoMore) {
        return float(IsHeld(more) || IsHeld(alsoMore)) - float(IsHeld(less) || IsHeld(alsoLess));
    };
    if (name == "Horizontal") return between(Key::A, Key::D, Key::Left, Key::Right);
    if (name == "Vertical") return between(Key::S, Key::W, Key::Down, Key::Up);
    if (name == "LookX") return CurrentState().mouseMovement.x * LookPerPixel;
    if (name == "LookY") return CurrentState().mouseMovement.y * LookPerPixel;
    throw ArgumentError("there is no input axis \"" + std::string(name) + "\"");
}

void Input::SetMouseCaptured(bool isCaptured) {
    CurrentState().isMouseCaptured = isCaptured;
}
bool Input::IsMouseCaptured() {
    return CurrentState().isMouseCaptured;
}

void Input::SetTextFocus(bool hasFocus) {
    State& state = CurrentState();
    if (state.hasTextFocus == hasFocus) return;
    state.hasTextFocus = hasFocus;
    // A player who starts typing while holding the push-to-talk key must stop transmitting.
    for (int key = 0; hasFocus && key < int(state.keys.size()); ++key) {
        if (Key(key) != Key::Escape) state.Of(Key(key)).Set(false);
    }
}

bool Input::HasTextFocus() {
    return CurrentState().hasTextFocus;
}
const std::vector<Keystroke>& Input::Keystrokes() {
    return CurrentState().keystrokes;
}

void Input::Feed(Key key, bool isDown, bool withShift, bool withControl) {
    if (isDown) {
        CurrentState().Add(Plain, [=](State& state) {
            if (state.hasTextFocus) state.keystrokes.push_back({{}, key, withShift, withControl});
            return true;
        });
    }
    CurrentState().Add(int(key), [=](State& state) {
        Switch& button = state.Of(key);
        if (button.hasChanged) return false;
        const bool isRepeated = button.isDown && isDown;
        button.isDown = isDown;
        const bool isHeard = !state.hasTextFocus || key == Key::Escape;
        if (!isRepeated && (isHeard || !isDown)) button.Set(isDown);
        return true;
    });
}

void Input::Feed(MouseButton button, bool isDown) {
    CurrentState().Add(Mouse, [=](State& state) {
        // First let the text field take what was typed before the click, which may close the field.
        if (state.Of(button).hasChanged || !state.keystrokes.empty()) return false;
        state.Of(button).Set(isDown);
        return true;
    });
}

void Input::FeedMouse(Vector2 position, Vector2 movement) {
    CurrentState().Add(Plain, [=](State& state) {
        state.mouseMovement += movement;
        return true;
    });
    CurrentState().Add(Mouse, [=](State& state) {
        for (const Switch& button : state.mouseButtons) {
            if (button.hasChanged) return false;  // that happened at the old position
        }
        state.mousePosition = position;
        return true;
    });
}

void Input::FeedWheel(float notches) {
    CurrentState().Add(Plain, [=](State& state) {
        state.wheel += notches;
        return true;
    });
}

void Input::FeedTouch(int fingerId, TouchPhase phase, Vector2 position) {
    CurrentState().Add(FirstFinger + fingerId,
                       [=](State& state) { return ApplyTouch(state, fingerId, phase, position); });
}

int Input::NewFingerId() {
    int fingerId = 0;
    while (CurrentState().Find(fingerId) || CurrentState().HasChangeOf(FirstFinger + fingerId)) fingerId++;
    return fingerId;
}

void Input::SetTouchTaken(int fingerId, bool isTaken) {
    if (Touch* const touch = CurrentState().Find(fingerId)) touch->isTaken = isTaken;
}
void Input::SetMouseTaken(bool isTaken) {
    CurrentState().isMouseTaken = isTaken;
}

void Input::FeedText(std::string text) {
    CurrentState().Add(Plain, [text = std::move(text)](State& state) {
        if (state.hasTextFocus) state.keystrokes.push_back({text});
        return true;
    });
}

}  // namespace Engine
