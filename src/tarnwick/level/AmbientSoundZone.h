#pragma once

#include "engine/physics/CharacterCapsule.h"
#include "engine/physics/PhysicsListeners.h"
#include "tarnwick/level/AmbientSound.h"

namespace Vornhelm::Tarnwick::Sound {

/// A place in a level with a sound of its own. The sound plays while the player whose view is shown is in one
/// of the boxes of this object and its descendants.
class AmbientSoundZone : public Component {
    REFLECTED(AmbientSoundZone, Component)

  public:
    void Setup(const AmbientSoundParameters::Parameter& parameter);

    // --- Called by its boxes ---
    void OnEnter();
    void OnExit();

  protected:
    void WhenDestroyed() override;

  private:
    void StopSound();

    /// One sound, or two that take turns if it fades out: one can start while the other is still fading.
    std::vector<SoundInstanceRef> _sounds;
    bool _exitByParameter = false;
    size_t _current = 0;
    int _insideCount = 0;
};

/// Notifies a zone when somebody enters or leaves a box.
class ColliderTrigger : public Component, public TriggerListener {
    REFLECTED(ColliderTrigger, Component)

  public:
    void SetZone(const Ref<AmbientSoundZone>& zone) { _zone = zone; }

    void OnTriggerEntered(const Ref<Collider>& other) override;
    void OnTriggerLeft(const Ref<Collider>& other) override;

  protected:
    void WhenCreated() override;

  private:
    Ref<AmbientSoundZone> _zone;
};

/// Moves with a character, so that the zones detect it. Inactive unless the character's view is shown.
class AmbientSoundTrigger : public Component {
    REFLECTED(AmbientSoundTrigger, Component)

  public:
    /// Creates a trigger as large as the character's capsule.
    static Ref<AmbientSoundTrigger> Create(const Ref<CharacterCapsule>& character);
};

}  // namespace Vornhelm::Tarnwick::Sound
