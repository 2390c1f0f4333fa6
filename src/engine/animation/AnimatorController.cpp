#include "engine/animation/AnimatorController.h"

#include <algorithm>

#include "engine/runtime/Text.h"

namespace Engine {

FIELDS(AnimatorController::Parameter, _name, _kind, _value)
FIELDS(AnimatorController::Condition, _parameter, _above, _below, _is, _aboveSizeOf, _belowSizeOf)
FIELDS(AnimatorController::Transition, _name, _from, _to, _duration, _offset, _after, _if)
FIELDS(AnimatorController::ParameterCurve, _parameter, _curve)
FIELDS(AnimatorController::State, _name, _clip, _loops, _speed, _speedParameter, _curves)
FIELDS(AnimatorController::Family::Member, _name, _value, _clips)
FIELDS(AnimatorController::Family, _members, _states, _transitions, _valueParameter)
FIELDS(AnimatorController::Layer, _name, _states, _transitions, _families)
FIELDS(AnimatorController::Track, _object, _property, _curves)
FIELDS(AnimatorController::TextClip, _name, _length, _tracks)
FIELDS(AnimatorController, _models, _clips, _parameters, _layers)

int32_t AnimatorHash(std::string_view name) {
    if (name.empty()) return 0;
    uint32_t hash = 2166136261;
    for (const char letter : name) hash = (hash ^ uint8_t(letter)) * 16777619;
    return int32_t(hash);
}

namespace {

using Property = AnimatorController::Property;

Property PropertyNamed(const std::string& name) {
    static const std::pair<const char*, Property> names[] = {{"position", Property::Position},
                                                             {"rotation", Property::Rotation},
                                                             {"scale", Property::Scale},
                                                             {"alpha", Property::Alpha},
                                                             {"color", Property::Color}};
    for (const auto& [known, property] : names) {
        if (name == known) return property;
    }
    throw ArgumentError("clips cannot move '" + name + "'");
}

Property PropertyOf(Model::Track::Property property) {
    switch (property) {
        case Model::Track::Property::Position:
            return Property::Position;
        case Model::Track::Property::Rotation:
            return Property::Rotation;
        case Model::Track::Property::Scale:
            return Property::Scale;
    }
    return Property::Position;
}

std::string ClipOf(const AnimatorController::State& state, const AnimatorController::Family::Member& member) {
    return Replace(state._clip.empty() ? state._name : state._clip, "$",
                   member._clips.empty() ? member._name : member._clips);
}

}  // namespace

int AnimatorController::FindParameter(int hash) const {
    const auto found = _parameterByHash.find(hash);
    return found == _parameterByHash.end() ? -1 : found->second;
}

int AnimatorController::ParameterNamed(const std::string& name) const {
    const int index = FindParameter(AnimatorHash(name));
    if (index < 0) throw ArgumentError("there is no parameter '" + name + "'");
    return index;
}

int AnimatorController::TargetOf(const Target& target) {
    const auto found = std::find(_targets.begin(), _targets.end(), target);
    if (found != _targets.end()) return int(found - _targets.begin());
    _targets.push_back(target);
    return int(_targets.size()) - 1;
}

void AnimatorController::AddClips() {
    for (const TextClip& clip : _clips) {
        auto ready = std::make_unique<ReadyClip>(ReadyClip{clip._name, clip._length, {}});
        for (const Track& track : clip._tracks) {
            const int target = TargetOf({track._object, PropertyNamed(track._property)});
            ready->tracks.push_back({target, nullptr, &track});
        }
        _readyClips.push_back(std::move(ready));
    }
    for (const AssetRef<Model>& model : _models) {
        for (const Model::Clip& clip : model->Clips()) {
            auto ready = std::make_unique<ReadyClip>(ReadyClip{clip.name, clip.length, {}});
            for (const Model::Track& track : clip.tracks) {
                if (track.times.empty()) continue;
                ready->tracks.push_back(
                    {TargetOf({track.node, PropertyOf(track.property)}), &track, nullptr});
            }
            _readyClips.push_back(std::move(ready));
        }
    }
}

void AnimatorController::WhenLoaded() {
    for (size_t i = 0; i < _parameters.size(); i++) {
        _parameterByHash[AnimatorHash(_parameters[i]._name)] = int(i);
    }
    AddClips();
    _expanded = _layers;
    for (Layer& layer : _expanded) AddFamilies(layer);
    for (const Layer& layer : _expanded) _readyLayers.push_back(MakeReady(layer));
}

void AnimatorController::AddFamilies(Layer& layer) const {
    std::vector<Family::Member> others = Members();
    for (const Family& family : layer._families) {
        for (const Family::Member& member : family._members) AddMember(family, member, layer);
        if (!family._members.empty()) continue;
        std::erase_if(others, [&](const Family::Member& member) {
            const bool fits = std::ranges::all_of(
                family._states, [&](const State& state) { return HasClip(ClipOf(state, member)); });
            if (fits) AddMember(family, member, layer);
            return fits;
        });
    }
}

void AnimatorController::AddMember(const Family& family, const Family::Member& member, Layer& layer) {
    for (State state : family._states) {
        if (!state._clip.empty() || !member._clips.empty()) state._clip = ClipOf(state, member);
        state._name = Replace(state._name, "$", member._name);
        layer._states.push_back(std::move(state));
    }
    for (Transition transition : family._transitions) {
        transition._from = Replace(transition._from, "$", member._name);
        transition._to = Replace(transition._to, "$", member._name);
        if (transition._from.empty() && !family._valueParameter.empty()) {
            Condition isMember;
            isMember._parameter = family._valueParameter;
            isMember._is = {member._value};
            transition._if.push_back(isMember);
        }
        layer._transitions.push_back(std::move(transition));
    }
}

const AnimatorController::ReadyClip* AnimatorController::FindClip(const std::string& name) const {
    const auto found = std::ranges::find(_readyClips, name, [](const auto& clip) { return clip->name; });
    return found == _readyClips.end() ? nullptr : found->get();
}

AnimatorController::ReadyLayer AnimatorController::MakeReady(const Layer& layer) {
    ReadyLayer ready;
    for (const State& state : layer._states) {
        ReadyState made;
        made.name = state._name;
        made.hash = AnimatorHash(state._name);
        made.loops = state._loops;
        made.speed = state._speed;
        const std::string& clipName = state._clip.empty() ? state._name : state._clip;
        made.clip = FindClip(clipName);
        if (!made.clip && !state._clip.empty()) throw ArgumentError("there is no clip '" + clipName + "'");
        if (!state._speedParameter.empty()) made.speedParameter = ParameterNamed(state._speedParameter);
        for (const ParameterCurve& curve : state._curves) {
            made.curves.emplace_back(ParameterNamed(curve._parameter), curve._curve);
        }
        if (made.clip) {
            for (const ReadyTrack& track : made.clip->tracks) ready.targets.push_back(track.target);
        }
        ready.stateByHash[made.hash] = int(ready.states.size());
        ready.states.push_back(std::move(made));
    }
    std::sort(ready.targets.begin(), ready.targets.end());
    ready.targets.erase(std::unique(ready.targets.begin(), ready.targets.end()), ready.targets.end());
    for (const Transition& transition : layer._transitions) {
        ReadyTransition made = MakeReady(transition, ready);
        auto& list = made.from < 0 ? ready.fromAny : ready.states[size_t(made.from)].transitions;
        list.push_back(std::move(made));
    }
    return ready;
}

AnimatorController::ReadyTransition AnimatorController::MakeReady(const Transition& transition,
                                                                  const ReadyLayer& layer) {
    const auto stateNamed = [&](const std::string& name) {
        const auto found = layer.stateByHash.find(AnimatorHash(name));
        if (found == layer.stateByHash.end()) throw ArgumentError("there is no state '" + name + "'");
        return found->second;
    };
    ReadyTransition made;
    made.nameHash = AnimatorHash(transition._name);
    made.from = transition._from.empty() ? -1 : stateNamed(transition._from);
    made.to = stateNamed(transition._to);
    made.duration = transition._duration;
    made.offset = transition._offset;
    made.after = transition._after;
    for (const Condition& condition : transition._if) {
        ReadyCondition ready;
        ready.parameter = ParameterNamed(condition._parameter);
        ready.source = &condition;
        ready.is = condition._is;
        for (const auto& name : condition._aboveSizeOf) ready.aboveSizeOf.push_back(ParameterNamed(name));
        for (const auto& name : condition._belowSizeOf) ready.belowSizeOf.push_back(ParameterNamed(name));
        made.conditions.push_back(std::move(ready));
    }
    return made;
}

}  // namespace Engine
