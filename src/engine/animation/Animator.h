#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace Engine {

class Graphic;

/// Animates its object and those below it according to its controller. While it is enabled, it writes every
/// property that any of its clips animates, in every frame: after routines, and before late hooks, which can
/// then adjust the pose.
class Animator : public Component {
    REFLECTED(Animator, Component)

  public:
    const AssetRef<AnimatorController>& Controller() const { return _controller; }
    /// Looks up the animated objects by their names immediately.
    void SetController(AssetRef<AnimatorController> controller);
    /// The model whose bones the controller was made for. Stored, but without effect.
    const AssetRef<Model>& Avatar() const { return _avatar; }
    void SetAvatar(AssetRef<Model> avatar) { _avatar = std::move(avatar); }

    // --- Parameters, by name or hash. Unknown ones are ignored. ---

    /// In the controller's order. Available even before the object has been active.
    const std::vector<AnimatorController::Parameter>& Parameters() const;
    void SetFloat(int hash, float value) { Set(hash, value); }
    void SetInteger(int hash, int value) { Set(hash, float(value)); }
    void SetBool(int hash, bool value) { Set(hash, value); }
    /// Stays set until a transition uses it.
    void SetTrigger(int hash) { Set(hash, 1); }
    void ResetTrigger(int hash) { Set(hash, 0); }
    float GetFloat(int hash) const;
    int GetInteger(int hash) const { return ToInt32(GetFloat(hash)); }
    bool GetBool(int hash) const { return GetFloat(hash) != 0; }

    void SetFloat(std::string_view name, float value) { SetFloat(AnimatorHash(name), value); }
    void SetInteger(std::string_view name, int value) { SetInteger(AnimatorHash(name), value); }
    void SetBool(std::string_view name, bool value) { SetBool(AnimatorHash(name), value); }
    void SetTrigger(std::string_view name) { SetTrigger(AnimatorHash(name)); }
    void ResetTrigger(std::string_view name) { ResetTrigger(AnimatorHash(name)); }
    float GetFloat(std::string_view name) const { return GetFloat(AnimatorHash(name)); }
    int GetInteger(std::string_view name) const { return GetInteger(AnimatorHash(name)); }
    bool GetBool(std::string_view name) const { return GetBool(AnimatorHash(name)); }

    // --- States. Unknown states and layers are ignored, and read as empty. ---

    struct StateInfo {
        int shortNameHash = 0;
        /// As a fraction of the length. Grows beyond 1 while the state continues.
        float normalizedTime = 0;
        float length = 0;  // seconds at speed 1
        float speed = 1;
        float speedMultiplier = 1;
    };
    struct TransitionInfo {
        int userNameHash = 0;
        float normalizedTime = 0;
    };

    int LayerCount() const { return int(_layers.size()); }
    bool IsInTransition(int layer) const;
    StateInfo CurrentState(int layer) const;
    /// Empty unless there is a transition.
    StateInfo NextState(int layer) const;
    TransitionInfo Transition(int layer) const;

    /// Takes effect in this frame if it is called before the animators run, otherwise in the next one. If the
    /// layer is already changing to this state, the transition continues, because the state of remote
    /// characters is set in each frame.
    void Play(int stateHash, int layer = 0, float normalizedTime = 0);
    /// Starts a transition to the target immediately, from the current pose, even in the middle of another
    /// transition. The duration is a fraction of the current state's length.
    void CrossFade(int stateHash, float normalizedDuration, int layer = 0, float normalizedOffset = 0);

    /// Advances by this time and writes the pose immediately. With 0, no time passes, but transitions may
    /// still begin.
    void Advance(float seconds);

  protected:
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    friend class AnimationSystem;

    /// A state being played.
    struct PlayingState {
        int state = -1;
        float time = 0;  // normalised
    };
    struct LayerState {
        PlayingState current, next;
        int transitionHash = 0;
        float transitionDuration = 0;  // seconds
        float transitionTime = 0;
        bool isInTransition = false;
        std::vector<Vector4> shown;  // the transition's latest pose, from which an interruption continues
        std::vector<Vector4> start;  // the pose at an interruption; if empty, `current` is used
    };
    struct Binding {
        Ref<Engine::Transform> transform;
        Ref<Graphic> graphic;
        Vector4 rest;  // the value when no current clip moves it
    };

    void Set(int hash, float value);
    void Bind();
    StateInfo InfoOf(int layer, const PlayingState& playing) const;
    const AnimatorController::ReadyState& StateOf(size_t layer, int state) const;
    void AdvanceLayer(size_t layer, float seconds);
    void AdvanceState(size_t layer, PlayingState& playing, float seconds);
    bool TryTransitions(size_t layer, const std::vector<AnimatorController::ReadyTransition>& transitions);
    static void StartTransition(LayerState& layer, const PlayingState& to, int nameHash, float duration);
    static void EndTransition(LayerState& layer);
    bool Holds(const AnimatorController::ReadyCondition& condition) const;
    void WriteCurves();
    void WritePose();
    void AddLayer(size_t layer, std::vector<Vector4>& pose);
    void Sample(size_t layer, const PlayingState& playing, std::vector<Vector4>& pose) const;

    AssetRef<AnimatorController> _controller;
    AssetRef<Model> _avatar;
    std::vector<float> _values;  // of the parameters
    std::vector<LayerState> _layers;
    std::vector<Binding> _bindings;
};

}  // namespace Engine
