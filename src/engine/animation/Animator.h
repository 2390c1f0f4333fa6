#pragma once

#include "engine/animation/AnimatorController.h"
#include "engine/math/Numbers.h"
#include "engine/math/Vector4.h"
#include "engine/scene/Component.h"

namespace Engine {

class Graphic;

/// Moves the objects below it as its controller says. While it is enabled, it writes everything that any of
/// its clips moves in every frame, after routines and before late hooks; those then bend what they find.
class Animator : public Component {
    REFLECTED(Animator, Component)

  public:
    const AssetRef<AnimatorController>& Controller() const { return _controller; }
    /// The objects are found by their names now.
    void SetController(AssetRef<AnimatorController> controller);
    /// Whose bones the controller was made for; kept for those who ask.
    const AssetRef<Model>& Avatar() const { return _avatar; }
    void SetAvatar(AssetRef<Model> avatar) { _avatar = std::move(avatar); }

    // --- Parameters, by name or hash. Unknown ones are ignored. ---

    /// In the controller's order, also before the object was ever active.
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
        /// In parts of the length; grows past 1 while the state goes on.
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
    /// Empty unless a transition goes on.
    StateInfo NextState(int layer) const;
    TransitionInfo Transition(int layer) const;

    /// Shows in this frame when it is called before the animators run, else in the next one. While the layer
    /// changes to this very state, it goes on to do so: remote characters are told their state in each frame.
    void Play(int stateHash, int layer = 0, float normalizedTime = 0);
    /// Reads as a transition to the target at once, and starts from the pose that is shown now, also in the
    /// middle of another transition. The duration is in parts of the present state's length.
    void CrossFade(int stateHash, float normalizedDuration, int layer = 0, float normalizedOffset = 0);

    /// Goes on by that time and writes the pose at once; with 0 it only writes.
    void Advance(float seconds);

  protected:
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    friend class AnimationSystem;

    /// A state being played.
    struct Playing {
        int state = -1;
        float time = 0;  // normalised
    };
    struct LayerState {
        Playing current, next;
        int transitionHash = 0;
        float transitionDuration = 0;  // seconds
        float transitionTime = 0;
        bool isInTransition = false;
        std::vector<Vector4> shown;  // by the transition, for one that interrupts it
        std::vector<Vector4> start;  // of a transition that has interrupted another one; else `current` is it
    };
    struct Binding {
        Ref<Engine::Transform> transform;
        Ref<Graphic> graphic;
        Vector4 rest;  // what it shows when no clip of the moment moves it
    };

    void Set(int hash, float value);
    void Bind();
    StateInfo InfoOf(int layer, const Playing& playing) const;
    const AnimatorController::ReadyState& StateOf(size_t layer, int state) const;
    void Move(size_t layer, float seconds);
    void Continue(size_t layer, Playing& playing, float seconds);
    bool TryTransitions(size_t layer, const std::vector<AnimatorController::ReadyTransition>& transitions);
    static void StartTransition(LayerState& layer, const Playing& to, int nameHash, float duration);
    static void EndTransition(LayerState& layer);
    bool Holds(const AnimatorController::ReadyCondition& condition) const;
    void WriteCurves();
    void WritePose();
    void AddLayer(size_t layer, std::vector<Vector4>& pose);
    void Sample(size_t layer, const Playing& playing, std::vector<Vector4>& pose) const;

    AssetRef<AnimatorController> _controller;
    AssetRef<Model> _avatar;
    std::vector<float> _values;  // of the parameters
    std::vector<LayerState> _layers;
    std::vector<Binding> _bindings;
};

}  // namespace Engine
