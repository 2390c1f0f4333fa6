#pragma once

#include <limits>
#include <memory>

#include "engine/physics/RigidBody.h"

namespace Engine {

struct JointState;

/// How a `CharacterJoint` holds its two bodies. Angles are in degrees, lengths in metres.
struct JointSettings {
    RECORD(JointSettings)

    struct Limit {
        RECORD(Limit)
        float limit = 0;
        /// The share of the speed that is given back at the limit, 0 to 1.
        float bounciness = 0;
        /// Kept, without effect: limits act where they are reached.
        float contactDistance = 0;
    };
    /// What pulls back beyond a limit; zero makes the limit hard.
    struct Spring {
        RECORD(Spring)
        float spring = 0;
        float damper = 0;
    };

    /// The point that both bodies share, seen from the joint's own object.
    Vector3 anchor;
    /// The same point seen from the connected body, unless it is to follow from where the bodies are.
    bool findsConnectedAnchor = true;
    Vector3 connectedAnchor;

    /// The limb twists about this axis of its object, between the two limits. Positive is the way in which
    /// all rotations are positive; 0 is the pose in which the joint was connected.
    Vector3 axis{1, 0, 0};
    Limit lowTwist{-20};
    Limit highTwist{70};
    Spring twistSpring;

    /// It swings to both sides about this axis (1), and about the one square to both (2).
    Vector3 swingAxis{0, 1, 0};
    Limit swing1{40};
    Limit swing2{40};
    Spring swingSpring;

    /// Bodies that were torn farther apart than this are put together again.
    bool isProjected = false;
    float projectionDistance = 0.1f;
    float projectionAngle = 180;

    /// Newtons and newton metres at which the joint gives way for good.
    float breakForce = std::numeric_limits<float>::infinity();
    float breakTorque = std::numeric_limits<float>::infinity();

    bool connectedBodiesCollide = false;
    /// Kept, without effect.
    bool isPreprocessed = true;
};

/// Hangs the body of its object on another one, as an upper arm hangs on a shoulder. Without a connected body
/// it hangs in the world.
class CharacterJoint : public Component {
    REFLECTED(CharacterJoint, Component)

  public:
    CharacterJoint();
    ~CharacterJoint() override;

    const JointSettings& Settings() const { return _settings; }
    void SetSettings(const JointSettings& settings);
    const Ref<RigidBody>& ConnectedBody() const { return _connectedBody; }
    /// The pose in which both bodies are now becomes the joint's rest.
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
