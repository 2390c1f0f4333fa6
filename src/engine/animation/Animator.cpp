#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/Graphic.h"
#include "engine/math/Numbers.h"
#include "engine/runtime/Journal.h"
#include "engine/runtime/Sort.h"
#include "engine/scene/Clock.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace Engine {

FIELDS(Animator, _controller, _avatar)

using Property = AnimatorController::Property;

/// Runs the enabled animators of a world. Those lower in the hierarchy run after those above them, so that
/// hands follow the body.
class AnimationSystem {
  public:
    explicit AnimationSystem(World& world) {
        world.AddWork(World::Stage::Animate, [this] {
            for (const Ref<Animator>& animator : SortedAnimators()) {
                if (!animator || !animator->IsActiveAndEnabled()) continue;
                Guard("animator", [&] { animator->Advance(Clock::FrameTime()); });
            }
        });
    }

    std::vector<Ref<Animator>> animators;

  private:
    std::vector<Ref<Animator>> SortedAnimators() const {
        std::vector<std::pair<int, Ref<Animator>>> byDepth;
        for (const Ref<Animator>& animator : animators) {
            int depth = 0;
            for (Ref<Transform> place = animator->GetTransform(); !place.IsEmpty(); place = place->Parent())
                depth++;
            byDepth.emplace_back(depth, animator);
        }
        SortBy(byDepth, [](const auto& entry) { return entry.first; });
        std::vector<Ref<Animator>> sorted;
        for (const auto& [depth, animator] : byDepth) sorted.push_back(animator);
        return sorted;
    }
};

namespace {

Vector4 ToVector(const Vector3& v) {
    return {v.x, v.y, v.z, 0};
}
Vector4 ToVector(const Quaternion& q) {
    return {q.x, q.y, q.z, q.w};
}
Vector3 ToVector3(const Vector4& v) {
    return {v.x, v.y, v.z};
}
Quaternion ToRotation(const Vector4& v) {
    return Quaternion{v.x, v.y, v.z, v.w}.Normalized();
}

Vector4 Blend(Property property, const Vector4& a, const Vector4& b, float weight) {
    if (weight >= 1) return b;
    // Rotations take the shorter way.
    const float sign =
        property == Property::Rotation && a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w < 0 ? -1.0f : 1.0f;
    const auto mix = [&](float from, float to) { return from + (sign * to - from) * weight; };
    return {mix(a.x, b.x), mix(a.y, b.y), mix(a.z, b.z), mix(a.w, b.w)};
}

Vector4 SampleKeys(const Model::Track& track, Property property, float time) {
    const auto after = std::upper_bound(track.times.begin(), track.times.end(), time);
    const size_t next = size_t(after - track.times.begin());
    if (next == 0) return track.values.front();
    if (next == track.times.size() || track.isStepped) return track.values[next - 1];
    const float from = track.times[next - 1], to = track.times[next];
    return Blend(property, track.values[next - 1], track.values[next], (time - from) / (to - from));
}

Vector4 SampleCurves(const AnimatorController::Track& track, Property property, float time) {
    const auto& curves = track._curves;
    const auto part = [&](size_t index, float otherwise) {
        return index < curves.size() ? curves[index].Evaluate(time) : otherwise;
    };
    if (property == Property::Rotation) {
        return ToVector(Quaternion::Euler(part(0, 0), part(1, 0), part(2, 0)));
    }
    if (property == Property::Scale && curves.size() == 1) {
        const float all = part(0, 1);
        return {all, all, all, 0};
    }
    return {part(0, 0), part(1, 0), part(2, 0), part(3, 1)};
}

}  // namespace

// --- Controller and parameters ---

void Animator::SetController(AssetRef<AnimatorController> controller) {
    _controller = std::move(controller);
    _values.clear();
    _layers.clear();
    _bindings.clear();
    if (!_controller) return;
    for (const auto& parameter : _controller->Parameters()) _values.push_back(parameter._value);
    _layers.resize(_controller->Layers().size());
    for (size_t i = 0; i < _layers.size(); i++) {
        if (!_controller->Layers()[i].states.empty()) _layers[i].current.state = 0;
    }
    Bind();
}

void Animator::Bind() {
    const auto find = [](auto& self, const Ref<Transform>& place, const std::string& name) -> Ref<Transform> {
        for (const Ref<Transform>& child : place->Children()) {
            if (child->Name() == name) return child;
            if (const Ref<Transform> below = self(self, child, name)) return below;
        }
        return nullptr;
    };
    std::unordered_map<std::string, Ref<Transform>> found;
    for (const auto& target : _controller->Targets()) {
        auto [entry, isNew] = found.try_emplace(target.object);
        if (isNew) {
            entry->second =
                target.object.empty() ? GetTransform() : find(find, GetTransform(), target.object);
        }
        Binding binding{.transform = entry->second, .graphic = nullptr, .rest = {}};
        if (binding.transform) {
            binding.graphic = binding.transform->GetComponent<Graphic>();
            switch (target.property) {
                case Property::Position:
                    binding.rest = ToVector(binding.transform->LocalPosition());
                    break;
                case Property::Rotation:
                    binding.rest = ToVector(binding.transform->LocalRotation());
                    break;
                case Property::Scale:
                    binding.rest = ToVector(binding.transform->LocalScale());
                    break;
                case Property::Alpha:
                    if (binding.graphic) binding.rest.x = binding.graphic->GetColor().a;
                    break;
                case Property::Color:
                    if (binding.graphic) {
                        const Color& color = binding.graphic->GetColor();
                        binding.rest = {color.r, color.g, color.b, color.a};
                    }
                    break;
            }
        }
        _bindings.push_back(binding);
    }
}

void Animator::WhenCreated() {
    if (_controller && _layers.empty()) SetController(_controller);
}
void Animator::WhenEnabled() {
    GetWorld().System<AnimationSystem>().animators.push_back(this);
}
void Animator::WhenDisabled() {
    std::erase(GetWorld().System<AnimationSystem>().animators, Ref<Animator>(this));
}

const std::vector<AnimatorController::Parameter>& Animator::Parameters() const {
    static const std::vector<AnimatorController::Parameter> none;
    return _controller ? _controller->Parameters() : none;
}

void Animator::Set(int hash, float value) {
    const int index = _controller ? _controller->FindParameter(hash) : -1;
    if (index >= 0 && size_t(index) < _values.size()) _values[size_t(index)] = value;
}

float Animator::GetFloat(int hash) const {
    const int index = _controller ? _controller->FindParameter(hash) : -1;
    return index >= 0 && size_t(index) < _values.size() ? _values[size_t(index)] : 0;
}

// --- States ---

const AnimatorController::ReadyState& Animator::StateOf(size_t layer, int state) const {
    return _controller->Layers()[layer].states[size_t(state)];
}

Animator::StateInfo Animator::InfoOf(int layer, const PlayingState& playing) const {
    if (playing.state < 0) return {};
    const auto& state = StateOf(size_t(layer), playing.state);
    return {.shortNameHash = state.hash,
            .normalizedTime = playing.time,
            .length = state.clip ? state.clip->length : 1,
            .speed = state.speed,
            .speedMultiplier = state.speedParameter >= 0 ? _values[size_t(state.speedParameter)] : 1};
}

bool Animator::IsInTransition(int layer) const {
    return layer >= 0 && layer < LayerCount() && _layers[size_t(layer)].isInTransition;
}
Animator::StateInfo Animator::CurrentState(int layer) const {
    return layer >= 0 && layer < LayerCount() ? InfoOf(layer, _layers[size_t(layer)].current) : StateInfo();
}
Animator::StateInfo Animator::NextState(int layer) const {
    return IsInTransition(layer) ? InfoOf(layer, _layers[size_t(layer)].next) : StateInfo();
}
Animator::TransitionInfo Animator::Transition(int layer) const {
    if (!IsInTransition(layer)) return {};
    const LayerState& state = _layers[size_t(layer)];
    return {state.transitionHash, state.transitionDuration > 0
                                      ? Clamp(state.transitionTime / state.transitionDuration, 0.0f, 1.0f)
                                      : 1};
}

void Animator::Play(int stateHash, int layer, float normalizedTime) {
    if (layer < 0 || layer >= LayerCount()) return;
    const auto& states = _controller->Layers()[size_t(layer)].stateByHash;
    const auto found = states.find(stateHash);
    if (found == states.end()) return;
    LayerState& state = _layers[size_t(layer)];
    if (state.isInTransition && state.next.state == found->second) {
        state.next.time = normalizedTime;
        return;
    }
    state = {};
    state.current = {found->second, normalizedTime};
}

void Animator::CrossFade(int stateHash, float normalizedDuration, int layer, float normalizedOffset) {
    if (layer < 0 || layer >= LayerCount()) return;
    const auto& states = _controller->Layers()[size_t(layer)].stateByHash;
    const auto found = states.find(stateHash);
    if (found == states.end()) return;
    const float duration = normalizedDuration * std::max(0.0f, CurrentState(layer).length);
    StartTransition(_layers[size_t(layer)], {found->second, normalizedOffset}, 0, duration);
}

void Animator::StartTransition(LayerState& layer, const PlayingState& to, int nameHash, float duration) {
    if (!layer.shown.empty()) {  // ignore a transition that has not shown anything yet
        layer.start = std::move(layer.shown);
        layer.shown.clear();
        layer.current = layer.next;
    }
    layer.next = to;
    layer.transitionHash = nameHash;
    layer.transitionDuration = duration;
    layer.transitionTime = 0;
    layer.isInTransition = true;
}

// --- Advancing ---

void Animator::Advance(float seconds) {
    if (!_controller) return;
    if (_layers.empty()) SetController(_controller);
    for (size_t i = 0; i < _layers.size(); i++) AdvanceLayer(i, seconds);
    WriteCurves();
    WritePose();
}

void Animator::AdvanceLayer(size_t layer, float seconds) {
    LayerState& state = _layers[layer];
    if (state.current.state < 0) return;
    AdvanceState(layer, state.current, seconds);
    if (state.isInTransition) {
        AdvanceState(layer, state.next, seconds);
        state.transitionTime += seconds;
        if (state.transitionTime >= state.transitionDuration) EndTransition(state);
    }
    // A transition from any state may also start in the middle of another one: a shot does not wait.
    if (TryTransitions(layer, _controller->Layers()[layer].fromAny) || state.isInTransition) return;
    TryTransitions(layer, StateOf(layer, state.current.state).transitions);
}

void Animator::EndTransition(LayerState& layer) {
    layer.current = layer.next;
    layer.isInTransition = false;
    layer.start.clear();
    layer.shown.clear();
}

void Animator::AdvanceState(size_t layer, PlayingState& playing, float seconds) {
    const StateInfo info = InfoOf(int(layer), playing);
    if (info.length > 0) playing.time += seconds * info.speed * info.speedMultiplier / info.length;
}

bool Animator::TryTransitions(size_t layer,
                              const std::vector<AnimatorController::ReadyTransition>& transitions) {
    LayerState& state = _layers[layer];
    const PlayingState& present = state.isInTransition ? state.next : state.current;
    for (const auto& transition : transitions) {
        const bool usesTrigger = std::any_of(transition.conditions.begin(), transition.conditions.end(),
                                             [&](const auto& condition) {
                                                 return Parameters()[size_t(condition.parameter)]._kind ==
                                                        AnimatorController::ParameterKind::Trigger;
                                             });
        if (present.time < transition.after) continue;
        if (!std::all_of(transition.conditions.begin(), transition.conditions.end(),
                         [&](const auto& condition) { return Holds(condition); })) {
            continue;
        }
        // The first transition whose conditions hold decides. A transition from any state needs a trigger to
        // restart the state that is already playing.
        if (transition.from < 0 && transition.to == present.state && !usesTrigger) return false;
        for (const auto& condition : transition.conditions) {
            if (Parameters()[size_t(condition.parameter)]._kind ==
                AnimatorController::ParameterKind::Trigger) {
                _values[size_t(condition.parameter)] = 0;
            }
        }
        StartTransition(state, {transition.to, transition.offset}, transition.nameHash, transition.duration);
        if (transition.duration <= 0) EndTransition(state);
        return true;
    }
    return false;
}

bool Animator::Holds(const AnimatorController::ReadyCondition& condition) const {
    const float value = _values[size_t(condition.parameter)];
    const AnimatorController::Condition& source = *condition.source;
    const auto sizeOf = [&](int parameter) { return std::abs(_values[size_t(parameter)]); };
    const bool asksForSomething = !source._above.empty() || !source._below.empty() || !condition.is.empty() ||
                                  !condition.aboveSizeOf.empty() || !condition.belowSizeOf.empty();
    if (!asksForSomething) return value != 0;
    return std::all_of(source._above.begin(), source._above.end(),
                       [&](float limit) { return value > limit; }) &&
           std::all_of(source._below.begin(), source._below.end(),
                       [&](float limit) { return value < limit; }) &&
           std::all_of(condition.is.begin(), condition.is.end(),
                       [&](float wanted) { return value == wanted; }) &&
           std::all_of(condition.aboveSizeOf.begin(), condition.aboveSizeOf.end(),
                       [&](int other) { return value >= sizeOf(other); }) &&
           std::all_of(condition.belowSizeOf.begin(), condition.belowSizeOf.end(),
                       [&](int other) { return value <= -sizeOf(other); });
}

void Animator::WriteCurves() {
    for (size_t i = 0; i < _layers.size(); i++) {
        const PlayingState& playing = _layers[i].isInTransition ? _layers[i].next : _layers[i].current;
        if (playing.state < 0) continue;
        for (const auto& [parameter, curve] : StateOf(i, playing.state).curves) {
            _values[size_t(parameter)] = curve.Evaluate(playing.time - std::floor(playing.time));
        }
    }
}

void Animator::Sample(size_t layer, const PlayingState& playing, std::vector<Vector4>& pose) const {
    if (playing.state < 0) return;
    const auto& state = StateOf(layer, playing.state);
    if (!state.clip) return;
    const float part =
        state.loops ? playing.time - std::floor(playing.time) : Clamp(playing.time, 0.0f, 1.0f);
    const float time = part * state.clip->length;
    for (const auto& track : state.clip->tracks) {
        const Property property = _controller->Targets()[size_t(track.target)].property;
        pose[size_t(track.target)] = track.keys ? SampleKeys(*track.keys, property, time)
                                                : SampleCurves(*track.curves, property, time);
    }
}

void Animator::AddLayer(size_t layer, std::vector<Vector4>& pose) {
    LayerState& state = _layers[layer];
    if (!state.isInTransition) return Sample(layer, state.current, pose);

    static thread_local std::vector<Vector4> end;
    end = pose;
    Sample(layer, state.next, end);
    const auto& targets = _controller->Layers()[layer].targets;
    if (state.start.empty()) {
        Sample(layer, state.current, pose);
    } else {
        for (const int target : targets) pose[size_t(target)] = state.start[size_t(target)];
    }
    const float weight = Transition(int(layer)).normalizedTime;
    for (const int target : targets) {
        Vector4& shown = pose[size_t(target)];
        shown = Blend(_controller->Targets()[size_t(target)].property, shown, end[size_t(target)], weight);
    }
    state.shown = pose;
}

void Animator::WritePose() {
    static thread_local std::vector<Vector4> pose;  // animators run one after the other
    pose.resize(_bindings.size());
    for (size_t i = 0; i < _bindings.size(); i++) pose[i] = _bindings[i].rest;
    for (size_t i = 0; i < _layers.size(); i++) AddLayer(i, pose);
    const auto& targets = _controller->Targets();
    for (size_t i = 0; i < _bindings.size(); i++) {
        const Binding& binding = _bindings[i];
        if (!binding.transform) continue;
        switch (targets[i].property) {
            case Property::Position:
                binding.transform->SetLocalPosition(ToVector3(pose[i]));
                break;
            case Property::Rotation:
                binding.transform->SetLocalRotation(ToRotation(pose[i]));
                break;
            case Property::Scale:
                binding.transform->SetLocalScale(ToVector3(pose[i]));
                break;
            case Property::Alpha:
                if (binding.graphic) binding.graphic->SetAlpha(pose[i].x);
                break;
            case Property::Color:
                if (binding.graphic) binding.graphic->SetColor({pose[i].x, pose[i].y, pose[i].z, pose[i].w});
                break;
        }
    }
}

}  // namespace Engine
