#pragma once

#include <limits>
#include <memory>

#include "engine/physics/RigidBody.h"

namespace Engine {

struct JointState;

/// How a `CharacterJoint` connects its two bodies. Angles are in degrees, lengths in metres.
struct JointSettings {
    RECORD(JointSettings)

    struct Limit {
        RECORD(Limit)
        float limit = 0;
        /// The fraction of the speed that is returned at the limit, 0 to 1. Both twist limits use that of
        /// `highTwist`.
        float bounciness = 0;
        /// Stored, but without effect: limits act where they are reached.
        float contactDistance = 0;
    };
    /// The force that pulls back beyond a limit. Zero makes the limit hard.
    struct Spring {
        RECORD(Spring)
        float spring = 0;
        float damper = 0;
    };

    /// The point that both bodies share, in the space of the joint's own object.
    Vector3 anchor;
    /// Whether the anchor in the connected body's space is computed from the pose in which the joint was
    /// connected. Otherwise, it is `connectedAnchor`.
    bool findsConnectedAnchor = true;
    Vector3 connectedAnchor;

    /// The limb twists around this axis of its object, between the two limits. Angles are positive in the
    /// same direction as for all rotations; 0 is the pose in which the joint was connected.
    Vector3 axis{1, 0, 0};
    Limit lowTwist{-20};
    Limit highTwist{70};
    Spring twistSpring;

    /// The limb swings to both sides around this axis, up to `swing1`, and around the axis perpendicular to
    /// `axis` and `swingAxis`, up to `swing2`.
    Vector3 swingAxis{0, 1, 0};
    Limit swing1{40};
    Limit swing2{40};
    Spring swingSpring;

    /// Whether bodies that were pulled further apart than `projectionDistance` are put together again.
    bool isProjected = false;
    float projectionDistance = 0.1f;
    float projectionAngle = 180;  // stored, but without effect

    /// The force in newtons and the torque in newton metres at which the joint breaks. It stays broken until
    /// SetConnectedBody is called.
    float breakForce = std::numeric_limits<float>::infinity();
    float breakTorque = std::numeric_limits<float>::infinity();

    bool connectedBodiesCollide = false;
    /// Stored, but without effect.
    bool isPreprocessed = true;
};

/// Attaches the body of its object to another one, like an upper arm to a shoulder. Without a connected body,
/// it is attached to the world.
class CharacterJoint : public Component {
    REFLECTED(CharacterJoint, Component)

  public:
    CharacterJoint();
    ~CharacterJoint() override;

    const JointSettings& Settings() const { return _settings; }
    void SetSettings(const JointSettings& settings);
    const Ref<RigidBody>& ConnectedBody() const { return _connectedBody; }
    /// The current pose of both bodies becomes the rest pose of the joint.
    void SetConnectedBody(const Ref<RigidBody>& body);

    bool IsBroken() const;

  protected:
    void WhenCreated() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

  private:
    friend struct JointState;

    JointSettings _settings;
    Ref<RigidBody> _connectedBody;
    const std::unique_ptr<JointState> _state;
};

}  // namespace Engine
