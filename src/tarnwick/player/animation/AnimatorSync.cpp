#include "tarnwick/player/animation/AnimatorSync.h"

#include "engine/animation/Animator.h"

namespace Vornhelm::Tarnwick::Player::Animation {
namespace {

/// How long a state counts as entered by a transition, so that no client misses the transition.
constexpr float TransitionTime = 0.7f;  // seconds

}  // namespace

void AnimatorSync::Setup(const AssetRef<PlayerAnimationConfig>& config) {
    _config = config;
    _floats.clear();
    for (const auto& parameter : config->animatorController->Parameters()) {
        const bool travels =
            parameter._kind == AnimatorController::ParameterKind::Float &&
            std::ranges::find(config->nonSyncParatetres, parameter._name) == config->nonSyncParatetres.end();
        if (travels) _floats.push_back(AnimatorHash(parameter._name));
    }
    _excludedStates.clear();
    for (const ExcludedState& state : config->ExcludedStates) {
        _excludedStates.insert(AnimatorHash(state.stateName));
    }
}

void AnimatorSync::Initialize(const Ref<Animator>& animator) {
    _animator = animator;
    _isRemapEnabled = true;
    _changes.assign(size_t(animator->LayerCount()), {});
}

const TransitionDefinition* AnimatorSync::FindTransition(int32_t nameHash) const {
    for (const TransitionDefinition& transition : _config->transitionList) {
        if (transition.NameHash() == nameHash) return &transition;
    }
    return nullptr;
}

// --- The local player ---

AnimatorLayerState AnimatorSync::CaptureLayer(int layer) const {
    AnimatorLayerState result;
    result.Layer = layer;
    result.Time = _time;
    Animator::StateInfo state = _animator->CurrentState(layer);
    if (_animator->IsInTransition(layer)) {
        state = _animator->NextState(layer);
        if (const auto* const known = FindTransition(_animator->Transition(layer).userNameHash)) {
            result.InTransition = true;
            result.TransitionDuration = known->duration;
            result.TransitionOffset = known->offset;
        }
    }
    result.StateHash = state.shortNameHash;
    result.NormalizedTime = state.normalizedTime;
    if (state.length > 0) result.NormalizedRate = state.speed * state.speedMultiplier / state.length;
    return result;
}

void AnimatorSync::Record(float time) {
    _time = time;
    for (size_t i = 0; i < _changes.size(); i++) {
        const AnimatorLayerState state = CaptureLayer(int(i));
        if (_changes[i].stateHash == state.StateHash) continue;
        _changes[i] = {state.StateHash, time, state.InTransition, state.TransitionDuration,
                       state.TransitionOffset};
    }
}

void AnimatorSync::Capture(AnimatorStateMessage& message) const {
    message.Floats.clear();
    message.Layers.clear();
    if (!_animator) return;
    for (const int32_t hash : _floats) message.Floats.push_back(_animator->GetFloat(hash));
    for (size_t i = 0; i < _changes.size(); i++) {
        const LayerChangeRecord& change = _changes[i];
        AnimatorLayerState& state = message.Layers.emplace_back(CaptureLayer(int(i)));
        state.StateStartTime = change.time;
        state.InTransition = change.isTransition && _time - change.time < TransitionTime;
        state.TransitionDuration = change.duration;
        state.TransitionOffset = change.offset;
    }
}

// --- Other players ---

void AnimatorSync::Apply(const AnimatorStateMessage& message, bool isVisible) {
    const bool fits = message.Layers.size() == _changes.size() &&
                      (message.Floats.empty() || message.Floats.size() == _floats.size());
    if (message.Layers.empty() || !fits) return;
    _applied = message;
    for (AnimatorLayerState& state : _applied.Layers) state.Received = true;
    if (_isRemapEnabled) {
        for (AnimatorLayerState& state : _applied.Layers) Remap(state);
    }
    if (!isVisible) return;
    for (size_t i = 0; i < _applied.Floats.size(); i++) _animator->SetFloat(_floats[i], _applied.Floats[i]);
    for (const AnimatorLayerState& state : _applied.Layers) Show(state);
}

void AnimatorSync::Remap(AnimatorLayerState& state) const {
    for (const StateRemapEntry& entry : _config->StateRemaper) {
        if (entry.sourceStateHash != state.StateHash) continue;
        state.StateHash = entry.targetStateHash;
        state.InTransition = false;
        return;
    }
}

void AnimatorSync::Show(const AnimatorLayerState& state) {
    if (_excludedStates.contains(state.StateHash)) return;
    if (!state.InTransition) return _animator->Play(state.StateHash, state.Layer, state.NormalizedTime);
    if (CaptureLayer(state.Layer).StateHash == state.StateHash) return;  // already there, or on its way
    _animator->CrossFade(state.StateHash, state.TransitionDuration, state.Layer, state.TransitionOffset);
}

const AnimatorLayerState* AnimatorSync::AppliedLayerState(int layer) const {
    return layer >= 0 && size_t(layer) < _applied.Layers.size() ? &_applied.Layers[size_t(layer)] : nullptr;
}

}  // namespace Vornhelm::Tarnwick::Player::Animation
