#include "engine/script/ScriptDriver.h"

#include <algorithm>
#include <istream>
#include <ostream>
#include <unordered_set>

#include "engine/canvas/CanvasSystem.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/TextInput.h"
#include "engine/input/Input.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Clock.h"
#include "engine/scene/World.h"
#include "engine/system/Application.h"

namespace Engine {
namespace {

/// How long a step waits for what it needs, in seconds: long enough for a machine that is busy besides.
constexpr float kPatience = 30;
constexpr int kScriptFinger = 1000;  // no finger of a player has this id

// --- What is shown ---

bool IsVisible(const ShownGraphic& shown) {
    if (shown.alpha <= 0) return false;
    const Rect rectangle = RectangleOf(*shown.graphic).ScreenRect();
    return !shown.clip || shown.clip->Overlaps(rectangle);
}

/// The objects that can be seen on a canvas, with all above them.
class ShownObjects {
  public:
    ShownObjects() {
        for (const ShownGraphic& shown : World::Current().System<CanvasSystem>().Shown()) {
            if (!IsVisible(shown)) continue;
            for (Ref<Transform> at = shown.graphic->GetTransform(); at; at = at->Parent()) {
                if (!_objects.insert(at.Id().Value()).second) break;
            }
        }
    }

    bool Contains(const Ref<Transform>& transform) const {
        return !transform->AsRectangle() || _objects.contains(transform.Id().Value());
    }

  private:
    std::unordered_set<uint64_t> _objects;
};

/// Whether the last parts of the path are the names of the object and of those above it.
bool HasPath(Ref<Transform> transform, const std::vector<std::string>& path) {
    for (size_t i = path.size(); i-- > 0; transform = transform->Parent()) {
        if (!transform || transform->Name() != path[i]) return false;
    }
    return true;
}

/// The first object with this name or path that is shown; empty when there is none.
Ref<Transform> FindShown(const std::string& name) {
    const std::vector<std::string> path = Split(name, "/");
    std::optional<ShownObjects> shown;
    for (const Ref<Transform>& transform : SceneObject::FindAllAnywhere<Transform>()) {
        if (!HasPath(transform, path)) continue;
        if (!shown) shown.emplace();
        if (shown->Contains(transform)) return transform;
    }
    return nullptr;
}

/// What an object with this name says; none when it is not shown or says nothing.
std::optional<std::string> TextOf(const std::string& name) {
    const Ref<Transform> shown = FindShown(name);
    if (!shown) return std::nullopt;
    const Ref<Label> label = shown->GetObject()->FindInDescendants<Label>();
    if (!label) return std::nullopt;
    return label->Text();
}

class Describer {
  public:
    std::string Describe() {
        for (const Ref<Transform>& transform : SceneObject::FindAllAnywhere<Transform>()) {
            if (!transform->Parent()) Add(transform, 0);
        }
        return std::move(_text);
    }

  private:
    /// Below this depth the objects of a level are only counted.
    static constexpr int kMostDepth = 3;

    void Add(const Ref<Transform>& transform, int depth) {
        if (!transform->GetObject()->IsActive() || !_shown.Contains(transform)) return;
        _text.append(size_t(2 * depth), ' ');
        _text += transform->Name();
        std::string separator = ": ";
        for (const Ref<Component>& component : transform->GetComponents<Component>()) {
            if (component == transform) continue;
            _text += separator + component->GetType().Name();
            separator = ", ";
            if (const auto label = component.As<Label>(); !label.IsEmpty())
                _text += " \"" + label->Text() + "\"";
        }
        const bool isCut = depth >= kMostDepth && !transform->AsRectangle() && transform->ChildCount() > 0;
        if (isCut) _text += " (" + std::to_string(transform->ChildCount()) + " below)";
        _text += '\n';
        if (isCut) return;
        for (const Ref<Transform>& child : transform->Children()) Add(child, depth + 1);
    }

    std::string _text;
    const ShownObjects _shown;
};

// --- Touching ---

/// The object that a press on this one goes to, as the canvas finds it.
Ref<SceneObject> ListenerAt(const Ref<SceneObject>& object) {
    if (!object) return nullptr;
    for (Ref<Transform> at = object->GetTransform(); at; at = at->Parent()) {
        if (!at->GetComponent<PointerClickListener>().IsEmpty() ||
            !at->GetComponent<PointerDownListener>().IsEmpty())
            return at->GetObject();
    }
    return nullptr;
}

/// Why a press at the centre of the object would not reach it; empty when it would.
std::string WhatHinders(const Ref<Transform>& transform) {
    const RectTransform* const rectangle = transform->AsRectangle();
    if (!rectangle) return "it is on no canvas";
    const Ref<SceneObject> listener = ListenerAt(transform->GetObject());
    if (!listener) return "neither it nor anything above it answers to a touch";
    const auto touchable = listener->GetComponent<Touchable>();
    if (!touchable.IsEmpty() && !touchable->CanBeUsed()) return "it is switched off";
    const Ref<SceneObject> hit =
        World::Current().System<CanvasSystem>().ObjectAt(rectangle->ScreenRect().Center());
    if (!hit) return "its centre is outside of the screen, or does not take the pointer";
    if (ListenerAt(hit) != listener) return "it is covered by " + hit->Name();
    return {};
}

// --- Words ---

/// The next word, or what stands between quotes.
std::string TakeWord(std::string_view& line) {
    line = Trim(line);
    const bool isQuoted = line.starts_with('"');
    if (isQuoted) line.remove_prefix(1);
    const size_t end = std::min(line.find(isQuoted ? '"' : ' '), line.size());
    const std::string word(line.substr(0, end));
    line.remove_prefix(std::min(end + 1, line.size()));
    return word;
}

template <class T>
T ParseNumber(const std::string& word) {
    const auto number = TryParse<T>(word);
    if (!number) throw ScriptError("\"" + word + "\" is no number");
    return *number;
}

void FeedKey(const std::string& name, bool isDown) {
    if (name.starts_with("Mouse")) {
        if (const auto button = TryParseEnum<MouseButton>(name.substr(5)))
            return Input::Feed(*button, isDown);
    }
    const auto key = TryParseEnum<Key>(name);
    if (!key) throw ScriptError("there is no key \"" + name + "\"");
    Input::Feed(*key, isDown);
}

}  // namespace

std::string DescribeShown() {
    return Describer().Describe();
}

ScriptDriver::ScriptDriver(Program program, std::ostream& output)
    : _program(std::move(program)), _output(output) {}

void ScriptDriver::Run(std::istream& script) {
    std::string line;
    for (int number = 1; !_hasEnded && std::getline(script, line); number++) {
        try {
            RunStep(line);
        } catch (const Error& error) {
            throw ScriptError(Format("line {0}, {1}: {2}\nWhat is shown:\n{3}", number, Trim(line),
                                     error.Message(), DescribeShown()));
        }
    }
    const size_t errors = Journal::Errors().size();
    if (errors > 0) throw ScriptError(Format("{0} errors were recorded that no step has read", errors));
}

void ScriptDriver::RunStep(const std::string& line) {
    std::string_view rest = line;
    const std::string step = TakeWord(rest);
    if (step.empty() || step.starts_with('#')) return;

    if (step == "wait") {
        const std::string name = TakeWord(rest);
        const std::string seconds = TakeWord(rest);
        const float limit = seconds.empty() ? kPatience : ParseNumber<float>(seconds);
        if (!RunUntil(limit, [&] { return bool(FindShown(name)); })) {
            throw ScriptError(Format("it is not shown after {0} s", limit));
        }
    } else if (step == "press") {
        Press(TakeWord(rest));
    } else if (step == "type") {
        Press(TakeWord(rest));
        if (!Input::HasTextFocus()) throw ScriptError("it takes no text");
        Input::FeedText(std::string(rest));
        RunFrames(1);
    } else if (step == "key") {
        const std::string name = TakeWord(rest);
        const std::string change = TakeWord(rest);
        if (change != "down" && change != "up") throw ScriptError("a key goes down or up");
        FeedKey(name, change == "down");
        RunFrames(1);
    } else if (step == "touch") {
        const int finger = ParseNumber<int>(TakeWord(rest));
        const std::string name = TakeWord(rest);
        const auto phase = TryParseEnum<TouchPhase>(name, true);
        if (!phase || phase == TouchPhase::Stationary)
            throw ScriptError("a touch cannot be \"" + name + "\"");
        const float x = ParseNumber<float>(TakeWord(rest));
        Input::FeedTouch(finger, *phase, {x, ParseNumber<float>(TakeWord(rest))});
        RunFrames(1);
    } else if (step == "run") {
        RunUntil(ParseNumber<float>(TakeWord(rest)), [] { return false; });
    } else if (step == "read") {
        const std::string name = TakeWord(rest);
        std::optional<std::string> text;
        RunUntil(kPatience, [&] { return (text = TextOf(name)).has_value(); });
        if (!text) throw ScriptError("no text of that name is shown");
        _output << *text << std::endl;
    } else if (step == "see") {
        const std::string name = TakeWord(rest);
        const std::string expected(std::exchange(rest, {}));
        if (!RunUntil(kPatience, [&] { return TextOf(name) == expected; })) {
            throw ScriptError("it says \"" + TextOf(name).value_or("") + "\"");
        }
    } else if (step == "errors") {
        for (const std::string& error : Journal::TakeErrors()) _output << error << std::endl;
    } else if (step == "tree") {
        _output << DescribeShown() << std::flush;
    } else if (step == "picture") {
        WritePictureFile(TakeWord(rest), _program.takePicture());
    } else if (step == "quit") {
        Application::Quit();
        _hasEnded = true;
    } else {
        throw ScriptError("there is no such step");
    }
    if (!Trim(rest).empty() && step != "type") throw ScriptError("too many words");
}

void ScriptDriver::RunFrames(int count) {
    for (int i = 0; i < count && !_hasEnded; i++) _hasEnded = !_program.runFrame();
}

bool ScriptDriver::RunUntil(float seconds, const std::function<bool()>& condition) {
    // Half a frame of tolerance: times are sums of many frames.
    const float end = Clock::Time() + seconds - Clock::FrameTime() / 2;
    while (!condition()) {
        if (Clock::Time() >= end || _hasEnded) return false;
        RunFrames(1);
    }
    return true;
}

void ScriptDriver::Press(const std::string& name) {
    Ref<Transform> target;
    std::string hindrance = "it is not shown";
    RunUntil(kPatience, [&] {
        target = FindShown(name);
        if (target) hindrance = WhatHinders(target);
        return target && hindrance.empty();
    });
    if (!target || !hindrance.empty()) throw ScriptError(hindrance);
    const Vector2 center = target->AsRectangle()->ScreenRect().Center();
    Input::FeedTouch(kScriptFinger, TouchPhase::Began, center);
    Input::FeedTouch(kScriptFinger, TouchPhase::Ended, center);
    RunFrames(3);  // down, up, and what comes of it
}

}  // namespace Engine
