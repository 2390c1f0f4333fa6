#pragma once

#include <string_view>
#include <unordered_map>

#include "engine/drawing/Model.h"
#include "engine/math/Curve.h"
#include "engine/scene/Asset.h"

namespace Engine {

/// Returns the number that identifies a state, parameter or transition. It is the same on every machine,
/// because it is sent to other players and can be stored in assets. It is 0 for an empty name.
int32_t AnimatorHash(std::string_view name);

/// Defines what can move, and how one movement changes to the next. A text asset:
///
///     type: AnimatorController
///     _models: [Player/Clips]                 # whose clips the states play
///     _parameters: [[MoveY, Float], [Jump, Trigger]]
///     _layers:
///       - _states: [{_name: Stand, _loops: yes}, {_name: Run, _loops: yes}, {_name: Air}]
///         _transitions:
///           - {_from: Stand, _to: Run, _duration: 0.15, _if: [{_parameter: MoveY, _above: [0.1]}]}
///           - {_to: Air, _if: [{_parameter: Jump}]}         # from any state
///
/// A layer starts in its first state. If several transitions are possible, those from any state take
/// precedence, and then the first one in the file. Later layers override earlier ones for everything that
/// their current clips move.
class AnimatorController : public Asset {
    REFLECTED(AnimatorController, Asset)

  public:
    enum class ParameterKind : uint8_t { Float, Int, Bool, Trigger };
    struct Parameter {
        RECORD(Parameter)
        std::string _name;
        ParameterKind _kind = ParameterKind::Float;
        float _value = 0;  // at the start
    };

    /// All limits that are given must hold; without any, the parameter must not be 0. The transition resets
    /// its triggers.
    struct Condition {
        RECORD(Condition)
        std::string _parameter;
        std::vector<float> _above, _below, _is;  // one value each, or none
        /// The parameter must be at least the absolute value of each of these or, for `_belowSizeOf`, at most
        /// its negative. This tells which of two directions is the main one.
        std::vector<std::string> _aboveSizeOf, _belowSizeOf;
    };

    struct Transition {
        RECORD(Transition)
        std::string _name;  // for code that asks which transition is running; need not be unique
        std::string _from;  // empty: any state, but the target itself only if there is a trigger
        std::string _to;
        float _duration = 0.1f;  // seconds
        float _offset = 0;       // where the target starts, as a fraction of its length
        /// The earliest time for it, as a fraction of the state's length. 1 is its end.
        float _after = 0;
        std::vector<Condition> _if;
    };

    struct ParameterCurve {
        RECORD(ParameterCurve)
        std::string _parameter;
        Curve _curve;  // over one pass through the clip, 0 to 1
    };

    struct State {
        RECORD(State)
        std::string _name;
        std::string _clip;  // the state's name if empty
        bool _loops = false;
        float _speed = 1;
        std::string _speedParameter;
        /// Parameters that this state writes while it plays, replacing any value that code has set.
        std::vector<ParameterCurve> _curves;
    };

    /// States and transitions that are repeated for several names. "$" is replaced with the name.
    struct Family {
        RECORD(Family)
        struct Member {
            RECORD(Member)
            std::string _name;
            float _value = 0;
            std::string _clips;  // whose clips it plays; its own if empty
        };
        /// If empty: those of Members() that have a clip for each state. Each of them joins only the first
        /// such family of its layer.
        std::vector<Member> _members;
        std::vector<State> _states;
        std::vector<Transition> _transitions;
        /// For transitions from any state, this parameter must equal the member's value.
        std::string _valueParameter;
    };

    struct Layer {
        RECORD(Layer)
        std::string _name;
        std::vector<State> _states;
        std::vector<Transition> _transitions;
        std::vector<Family> _families;
    };

    /// One property of one object, over time; for clips that are written as text.
    struct Track {
        RECORD(Track)
        std::string _object;         // by name; empty: the animator's own
        std::string _property;       // position, rotation (angles), scale, alpha, color
        std::vector<Curve> _curves;  // one per component; a single one for scale means all three
    };
    struct TextClip {
        RECORD(TextClip)
        std::string _name;
        float _length = 1;
        std::vector<Track> _tracks;
    };

    // --- Prepared for animators; everything by index ---

    enum class Property : uint8_t { Position, Rotation, Scale, Alpha, Color };
    struct Target {
        std::string object;
        Property property;
        bool operator==(const Target&) const = default;
    };
    struct ReadyTrack {
        int target = 0;
        const Model::Track* keys = nullptr;  // either this or `curves` is set
        const Track* curves = nullptr;
    };
    struct ReadyClip {
        std::string name;
        float length = 0;
        std::vector<ReadyTrack> tracks;
    };
    struct ReadyCondition {
        int parameter = 0;
        const Condition* source = nullptr;
        std::vector<int> aboveSizeOf, belowSizeOf;
        std::vector<float> is;
    };
    struct ReadyTransition {
        int nameHash = 0;
        int from = -1;  // any
        int to = 0;
        float duration = 0, offset = 0, after = 0;
        std::vector<ReadyCondition> conditions;
    };
    struct ReadyState {
        std::string name;
        int hash = 0;
        const ReadyClip* clip = nullptr;  // null: the state moves nothing
        bool loops = false;
        float speed = 1;
        int speedParameter = -1;
        std::vector<std::pair<int, Curve>> curves;
        std::vector<ReadyTransition> transitions;
    };
    struct ReadyLayer {
        std::vector<ReadyState> states;
        std::vector<ReadyTransition> fromAny;
        std::vector<int> targets;  // everything that any of its clips moves
        std::unordered_map<int, int> stateByHash;
    };

    const std::vector<Parameter>& Parameters() const { return _parameters; }
    /// Returns -1 if there is none.
    int FindParameter(int hash) const;
    const std::vector<ReadyLayer>& Layers() const { return _readyLayers; }
    /// Everything that any clip moves.
    const std::vector<Target>& Targets() const { return _targets; }

  protected:
    void WhenLoaded() override;

    /// Returns the candidates for families that list no members.
    virtual std::vector<Family::Member> Members() const { return {}; }
    bool HasClip(const std::string& name) const { return FindClip(name) != nullptr; }

  private:
    void AddClips();
    const ReadyClip* FindClip(const std::string& name) const;
    void AddFamilies(Layer& layer) const;
    static void AddMember(const Family& family, const Family::Member& member, Layer& layer);
    ReadyLayer MakeReady(const Layer& layer);
    ReadyTransition MakeReady(const Transition& transition, const ReadyLayer& layer);
    int ParameterNamed(const std::string& name) const;
    int TargetOf(const Target& target);

    std::vector<AssetRef<Model>> _models;
    std::vector<TextClip> _clips;
    std::vector<Parameter> _parameters;
    std::vector<Layer> _layers;

    std::vector<Layer> _expanded;  // including the families' states
    std::vector<std::unique_ptr<ReadyClip>> _readyClips;
    std::vector<Target> _targets;
    std::vector<ReadyLayer> _readyLayers;
    std::unordered_map<int, int> _parameterByHash;
};
ENUM_NAMES(AnimatorController::ParameterKind, Float, Int, Bool, Trigger)

}  // namespace Engine
