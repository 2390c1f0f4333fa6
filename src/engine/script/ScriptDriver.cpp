#include "engine/script/ScriptDriver.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <istream>
#include <ostream>
#include <unordered_set>

#include "engine/audio/AudioSystem.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "engine/canvas/ScrollArea.h"
#include "engine/canvas/TextInput.h"
#include "engine/input/Input.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Clock.h"
#include "engine/scene/World.h"
#include "engine/system/Application.h"
#include "engine/system/Device.h"

namespace Engine {
namespace {

/// How long a step waits for what it needs, in seconds. That may depend on other players, and the machine may
/// be busy.
constexpr float StepTimeout = 90;
/// Another program may have to play a whole match first.
constexpr float FileTimeout = 300;

// --- What is shown ---

bool IsVisible(const ShownGraphic& shown) {
    if (shown.alpha <= 0) return false;
    const Rect rectangle = RectangleOf(*shown.graphic).ScreenRect();
    return !shown.clip || shown.clip->Overlaps(rectangle);
}

/// The objects that are visible on a canvas, with all their ancestors.
class ShownObjects {
  public:
    ShownObjects() {
        for (const ShownGraphic& shown : World::Current().System<CanvasSystem>().ShownGraphics()) {
            if (!IsVisible(shown)) continue;
            Add(shown.graphic->GetTransform());
        }
        // Most touch zones have no graphics.
        for (const Ref<TouchZone>& zone : SceneObject::FindAllAnywhere<TouchZone>()) {
            const Ref<Transform> place = zone.As<Component>()->GetTransform();
            const Ref<Canvas> canvas = place->AsRectangle() ? place->AsRectangle()->GetCanvas() : nullptr;
            if (canvas && canvas->IsEnabled()) Add(place);
        }
    }

    bool Contains(const Ref<Transform>& transform) const {
        return !transform->AsRectangle() || _objects.contains(transform.Id().Value());
    }

  private:
    void Add(Ref<Transform> at) {
        while (at && _objects.insert(at.Id().Value()).second) at = at->Parent();
    }

    std::unordered_set<uint64_t> _objects;
};

/// Whether the text is the expected one. An asterisk at the end of `expected` stands for any text.
bool Fits(const std::string& text, std::string_view expected) {
    if (!expected.ends_with('*')) return text == expected;
    expected.remove_suffix(1);
    return text.starts_with(expected);
}

/// Whether the object, or one below it, shows the expected text.
bool Says(const Ref<Transform>& transform, std::string_view expected) {
    const auto labels = transform->GetObject()->FindAllInDescendants<Label>();
    return std::ranges::any_of(labels, [&](const auto& label) { return Fits(label->Text(), expected); });
}

/// Whether the path matches the object and its ancestors.
bool HasPath(Ref<Transform> transform, const std::vector<std::string>& path) {
    std::vector<std::pair<Ref<Transform>, std::string_view>> texts;  // tested last, because they take longest
    for (size_t i = path.size(); i-- > 0; transform = transform->Parent()) {
        if (!transform) return false;
        const std::string_view part = path[i];
        if (part.starts_with('[') && part.ends_with(']')) {
            texts.emplace_back(transform, part.substr(1, part.size() - 2));
        } else if (transform->Name() != part) {
            return false;
        }
    }
    return std::ranges::all_of(texts, [](const auto& text) { return Says(text.first, text.second); });
}

/// Returns the first object with this name or path that is shown and, if a test is given, passes it. Returns
/// null if there is no such object.
Ref<Transform> FindShown(const std::string& name,
                         const std::function<bool(const Ref<Transform>&)>& test = nullptr) {
    const std::vector<std::string> path = Split(name, "/");
    std::optional<ShownObjects> shown;
    return SceneObject::FindAnywhere<Transform>([&](const Ref<Transform>& transform) {
        if (!HasPath(transform, path)) return false;
        if (!shown) shown.emplace();
        return shown->Contains(transform) && (!test || test(transform));
    });
}

/// Returns the text of an object with this name, or nullopt if it is not shown or has no text.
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
    /// Below this depth, objects that are not on a canvas are only counted.
    static constexpr int MaxDepth = 3;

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
        const bool isCut = depth >= MaxDepth && !transform->AsRectangle() && transform->ChildCount() > 0;
        if (isCut) _text += " (" + std::to_string(transform->ChildCount()) + " below)";
        _text += '\n';
        if (isCut) return;
        for (const Ref<Transform>& child : transform->Children()) Add(child, depth + 1);
    }

    std::string _text;
    const ShownObjects _shown;
};

// --- Touching ---

/// Returns the object that receives a press on this one.
Ref<SceneObject> ListenerAt(const Ref<SceneObject>& object) {
    if (!object) return nullptr;
    for (Ref<Transform> at = object->GetTransform(); at; at = at->Parent()) {
        if (!at->GetComponent<PointerClickListener>().IsEmpty() ||
            !at->GetComponent<PointerDownListener>().IsEmpty())
            return at->GetObject();
    }
    return nullptr;
}

/// Returns the rectangle that a finger has to touch, or null if there is none.
const RectTransform* TouchedPart(const Ref<Transform>& transform) {
    const Ref<TouchZone> zone = transform->GetComponent<TouchZone>();
    return zone ? zone->TouchRectangle() : transform->AsRectangle();
}

/// Returns why a finger at the centre of the object would not reach it. Empty if it would.
std::string WhyUnreachable(const Ref<Transform>& transform, bool isDrag) {
    if (!transform->AsRectangle()) return "it is not on a canvas";
    const RectTransform* const rectangle = TouchedPart(transform);
    if (!rectangle) return "it is switched off";
    const Vector2 center = rectangle->ScreenRect().Center();
    const Ref<SceneObject> hit = World::Current().System<CanvasSystem>().ObjectAt(center);
    const Ref<SceneObject> covering = ListenerAt(hit);
    if (transform->GetComponent<TouchZone>()) {
        const Screen& screen = Device::Current().screen;
        if (!Rect{0, 0, float(screen.width), float(screen.height)}.Contains(center))
            return "its centre is outside the screen";
        return covering ? "it is covered by " + covering->Name() : "";
    }

    const Ref<SceneObject> listener = ListenerAt(transform->GetObject());
    if (!listener) return "neither it nor anything above it reacts to a touch";
    const auto touchable = listener->GetComponent<Touchable>();
    if (!touchable.IsEmpty() && !touchable->CanBeUsed()) return "it is switched off";
    if (!hit) return "its centre is outside the screen, or ignores the pointer";
    // A list is dragged by its rows.
    const bool isPart = isDrag && hit->GetTransform()->IsChildOf(listener->GetTransform());
    if (covering != listener && !isPart) return "it is covered by " + hit->Name();
    const Ref<ScrollArea> list = hit->FindInAncestors<ScrollArea>();
    return list && list->IsScrollingFast() && !isDrag ? "its list is moving" : "";
}

// --- Words and keys ---

/// The words of a step, taken one after the other.
class Words {
  public:
    explicit Words(std::string_view line) : _rest(line) {}

    /// Returns the next word or quoted text; empty at the end.
    std::string Next() {
        _rest = Trim(_rest);
        const bool isQuoted = _rest.starts_with('"');
        if (isQuoted) _rest.remove_prefix(1);
        const size_t end = std::min(_rest.find(isQuoted ? '"' : ' '), _rest.size());
        const std::string word(_rest.substr(0, end));
        _rest.remove_prefix(std::min(end + 1, _rest.size()));
        if (isQuoted && _rest.starts_with(' ')) _rest.remove_prefix(1);
        return word;
    }
    template <class T>
    T Number() {
        const std::string word = Next();
        const auto number = TryParse<T>(word);
        if (!number) throw ScriptError("\"" + word + "\" is not a number");
        return *number;
    }
    Vector2 Point() {
        const float x = Number<float>();
        return {x, Number<float>()};
    }
    /// Returns everything that is left, unchanged.
    std::string Rest() { return std::string(std::exchange(_rest, {})); }

  private:
    std::string_view _rest;
};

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

struct ScriptDriver::Steps {
    using Step = void (*)(ScriptDriver& driver, Words& words);
    static const std::map<std::string, Step>& All() {
        static const std::map<std::string, Step>& steps = *new std::map<std::string, Step>{
            {"wait", &Wait},
            {"gone", &AwaitEnd},
            {"press", [](ScriptDriver& driver, Words& words) { driver.Press(words.Next()); }},
            {"tap", &Tap},
            {"click", &Click},
            {"type", &Type},
            {"write", &Write},
            {"hold", [](ScriptDriver& driver, Words& words) { driver.Hold(words.Next()); }},
            {"drag", &Drag},
            {"release", [](ScriptDriver& driver, Words& words) { driver.Release(words.Next()); }},
            {"mouse", &MoveMouse},
            {"key", &PressKey},
            {"touch", &Touch},
            {"run", [](ScriptDriver& driver,
                       Words& words) { driver.RunUntil(words.Number<float>(), [] { return false; }); }},
            {"read", &Read},
            {"see", &See},
            {"await", &Await},
            {"speak", [](ScriptDriver&,
                         Words& words) { Microphone::SetInput(std::make_shared<SpokenFile>(words.Next())); }},
            {"hear", &Hear},
            {"sounds", &PrintSounds},
            {"listen", &Listen},
            {"errors", &PrintErrors},
            {"frames", &PrintFrames},
            {"tree", [](ScriptDriver& driver, Words&) { driver._output << DescribeShown() << std::flush; }},
            {"picture", [](ScriptDriver& driver,
                           Words& words) { WritePictureFile(words.Next(), driver._program.takePicture()); }},
            {"quit", &Quit},
        };
        return steps;
    }

  private:
    static void Wait(ScriptDriver& driver, Words& words) {
        const std::string name = words.Next();
        const std::string seconds = words.Next();
        const float limit = seconds.empty() ? StepTimeout : Words(seconds).Number<float>();
        if (!driver.RunUntil(limit, [&] { return bool(FindShown(name)); })) {
            throw ScriptError(Format("it is not shown after {0} s", limit));
        }
    }
    static void Tap(ScriptDriver& driver, Words& words) {
        // Of two dialogs, use the one that is on top.
        const Ref<Transform> target = FindShown(
            words.Next(), [](const Ref<Transform>& shown) { return WhyUnreachable(shown, false).empty(); });
        if (!target) return;
        const Finger finger{++driver._lastFinger, TouchedPart(target)->ScreenRect().Center()};
        Input::FeedTouch(finger.id, TouchPhase::Began, finger.position);
        driver.RunFrames(1);
        Input::FeedTouch(finger.id, TouchPhase::Ended, finger.position);
        driver.RunFrames(2);  // the release and its effects
    }
    static void AwaitEnd(ScriptDriver& driver, Words& words) {
        const std::string name = words.Next();
        if (!driver.RunUntil(StepTimeout, [&] { return !FindShown(name); }))
            throw ScriptError("it is still shown");
    }
    static void Type(ScriptDriver& driver, Words& words) {
        driver.Press(words.Next());
        Write(driver, words);
    }
    static void Write(ScriptDriver& driver, Words& words) {
        if (!Input::HasTextFocus()) throw ScriptError("no text field has the focus");
        Input::FeedText(words.Rest());
        driver.RunFrames(1);
    }
    static void Click(ScriptDriver& driver, Words& words) {
        const Vector2 place = driver.AwaitTouchPoint(words.Next(), false, true);
        Input::FeedMouse(place, place - Input::MousePosition());
        for (const bool isDown : {true, false}) {
            Input::Feed(MouseButton::Left, isDown);
            driver.RunFrames(2);
        }
    }

    static void Drag(ScriptDriver& driver, Words& words) {
        constexpr int frames = 10;
        const std::string name = words.Next();
        const Vector2 movement = words.Point();
        const bool isHeld = driver._fingers.contains(name);
        if (!isHeld) driver.Hold(name, true);
        Finger& finger = driver._fingers.at(name);
        const Vector2 start = finger.position;
        for (int i = 1; i <= frames; i++) {
            finger.position = start + movement * (float(i) / frames);
            Input::FeedTouch(finger.id, TouchPhase::Moved, finger.position);
            driver.RunFrames(1);
        }
        if (!isHeld) driver.Release(name);
    }
    static void MoveMouse(ScriptDriver& driver, Words& words) {
        const Vector2 movement = words.Point();
        Input::FeedMouse(Input::MousePosition() + movement, movement);
        driver.RunFrames(1);
    }
    static void PressKey(ScriptDriver& driver, Words& words) {
        const std::string name = words.Next();
        const std::string change = words.Next();
        if (change != "down" && change != "up") throw ScriptError("a key goes down or up");
        FeedKey(name, change == "down");
        driver.RunFrames(1);
    }
    static void Touch(ScriptDriver& driver, Words& words) {
        const int finger = words.Number<int>();
        const std::string name = words.Next();
        const auto phase = TryParseEnum<TouchPhase>(name, true);
        if (!phase || phase == TouchPhase::Stationary)
            throw ScriptError("a touch cannot be \"" + name + "\"");
        Input::FeedTouch(finger, *phase, words.Point());
        driver.RunFrames(1);
    }

    static void Read(ScriptDriver& driver, Words& words) {
        const std::string name = words.Next();
        std::optional<std::string> text;
        driver.RunUntil(StepTimeout, [&] { return (text = TextOf(name)).has_value(); });
        if (!text) throw ScriptError("no text of that name is shown");
        driver._output << *text << std::endl;
    }
    static void See(ScriptDriver& driver, Words& words) {
        const std::string name = words.Next();
        const std::string expected = words.Rest();
        const auto fits = [&] {
            const auto text = TextOf(name);
            return text && Fits(*text, expected);
        };
        if (!driver.RunUntil(StepTimeout, fits)) {
            throw ScriptError("it says \"" + TextOf(name).value_or("") + "\"");
        }
    }
    static void Await(ScriptDriver& driver, Words& words) {
        const std::string file = words.Next();
        const std::string number = words.Next();
        const int lines = number.empty() ? 1 : Words(number).Number<int>();
        const auto isWritten = [&] {
            std::ifstream text(file);  // it may not exist yet
            return std::count(std::istreambuf_iterator<char>(text), {}, '\n') >= lines;
        };
        if (!driver.RunUntil(FileTimeout, isWritten)) throw ScriptError("the lines have not been written");
    }
    static void Hear(ScriptDriver& driver, Words& words) {
        driver._ears.ListenFor(words.Next());
        const bool isHeard = driver.RunUntil(words.Number<float>(), [&] { return driver._ears.HasHeard(); });
        driver._output << (isHeard ? "heard" : "not heard") << std::endl;
    }
    static bool HasBegun(const AudioSystem::Record& record, const std::string& name) {
        return record.kind == AudioSystem::Record::Kind::Started && Fits(record.sound, name);
    }
    static void Listen(ScriptDriver& driver, Words& words) {
        const std::string name = words.Next();
        const auto isHeard = [&] {
            return std::ranges::any_of(AudioSystem::Current().Records(),
                                       [&](const auto& record) { return HasBegun(record, name); });
        };
        if (!driver.RunUntil(StepTimeout, isHeard)) throw ScriptError("it was not heard");
    }
    static void PrintSounds(ScriptDriver& driver, Words& words) {
        const std::string wanted = words.Next();
        for (const AudioSystem::Record& record : AudioSystem::Current().Records()) {
            if (!HasBegun(record, wanted.empty() ? "*" : wanted)) continue;
            driver._output << record.sound;
            for (const auto& [name, value] : record.parameters) driver._output << " " << name << "=" << value;
            if (const auto& place = record.position) {
                driver._output << Format(" at {0} {1} {2}", std::lround(place->x), std::lround(place->y),
                                         std::lround(place->z));
            }
            driver._output << std::endl;
        }
        AudioSystem::Current().ClearRecords();
    }
    static void PrintErrors(ScriptDriver& driver, Words&) {
        for (const std::string& error : Journal::TakeErrors()) driver._output << error << std::endl;
    }
    static void PrintFrames(ScriptDriver& driver, Words&) {
        std::vector<float> times = driver._program.takeFrameTimes();
        if (times.empty()) throw ScriptError("no frame has been measured");
        std::ranges::sort(times);
        const auto within = [&](size_t hundredths) {
            return std::round(times[(times.size() - 1) * hundredths / 100] * 10) / 10;
        };
        driver._output << Format("{0} frames: half took up to {1} ms, 99 of 100 {2} ms, the longest {3} ms",
                                 times.size(), within(50), within(99), within(100))
                       << std::endl;
    }
    static void Quit(ScriptDriver& driver, Words&) {
        Application::Quit();
        driver._hasEnded = true;
    }
};

void ScriptDriver::RunStep(const std::string& line) {
    Words words(line);
    const std::string name = words.Next();
    if (name.empty() || name.starts_with('#')) return;
    const auto step = Steps::All().find(name);
    if (step == Steps::All().end()) throw ScriptError("there is no such step");
    step->second(*this, words);
    if (!words.Next().empty()) throw ScriptError("too many words");
}

void ScriptDriver::RunFrames(int count) {
    for (int i = 0; i < count && !_hasEnded; i++) {
        _hasEnded = !_program.runFrame();
        _ears.Listen();
    }
}

bool ScriptDriver::RunUntil(float seconds, const std::function<bool()>& condition) {
    // Count game time, so that a player who runs to a wall gets there even if the machine cannot keep up.
    float passed = 0.001f;  // sums of many frames are not exact
    while (!condition()) {
        if (passed >= seconds || _hasEnded) return false;
        RunFrames(1);
        passed += Clock::FrameTime();
    }
    return true;
}

Vector2 ScriptDriver::AwaitTouchPoint(const std::string& name, bool isDrag, bool withMouse) {
    Ref<Transform> target;
    std::string problem = "it is not shown";
    RunUntil(StepTimeout, [&] {
        target = FindShown(name);
        if (target) problem = WhyUnreachable(target, isDrag);
        if (withMouse && Input::IsMouseCaptured()) problem = "there is no pointer while looking around";
        return target && problem.empty();
    });
    if (!target || !problem.empty()) throw ScriptError(problem);
    return TouchedPart(target)->ScreenRect().Center();
}

void ScriptDriver::Hold(const std::string& name, bool isDrag) {
    if (_fingers.contains(name)) throw ScriptError("a finger is already holding it");
    const Vector2 place = AwaitTouchPoint(name, isDrag, false);
    const Finger finger{++_lastFinger, place};
    _fingers.emplace(name, finger);
    Input::FeedTouch(finger.id, TouchPhase::Began, finger.position);
    RunFrames(1);
}

void ScriptDriver::Release(const std::string& name) {
    const auto held = _fingers.find(name);
    if (held == _fingers.end()) throw ScriptError("no finger holds it");
    Input::FeedTouch(held->second.id, TouchPhase::Ended, held->second.position);
    _fingers.erase(held);
    RunFrames(2);  // the release and its effects
}

void ScriptDriver::Press(const std::string& name) {
    Hold(name);
    Release(name);
}

}  // namespace Engine
