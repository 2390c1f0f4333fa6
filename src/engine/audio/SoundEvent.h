#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/math/Curve.h"

namespace Engine {

/// One part of a sound event: some clips, one of which is chosen at random each time the part starts.
struct SoundLayer {
    RECORD(SoundLayer)

    /// A parameter and its range, including both ends. The layer plays while all of its conditions hold.
    struct Condition {
        RECORD(Condition)
        std::string _parameter;
        float _from = 0, _to = 0;
    };

    std::vector<AssetRef<AudioClip>> _clips;
    std::vector<Condition> _while;
    float _volume = 1;
    /// The pitch of each start is up to this much higher or lower: 0.05 for 5 %. Repetitions differ from it
    /// by up to as much again.
    float _pitchSpread = 0;
    bool _loops = false;
    /// If above 0, the clip starts again after this many seconds for as long as the layer plays.
    float _interval = 0;
    /// How long the layer takes to fade out when it ends, in seconds. At 0, the clip plays to its end.
    float _fade = 0;
    /// The parameter that the volume follows, if any.
    std::string _volumeParameter;
    Curve _volumeCurve;
};

/// A sound of the game as a text asset: layers that follow parameters. Code plays it by its path.
class SoundEvent : public Asset {
    REFLECTED(SoundEvent, Asset)

  public:
    const std::vector<SoundLayer>& Layers() const { return _layers; }
    /// In metres: full volume up to the near distance, silent from the far distance.
    float NearDistance() const { return _nearDistance; }
    float FarDistance() const { return _farDistance; }
    /// Whether it ends with its sounds. Otherwise it waits silently for its parameters until it is stopped.
    bool EndsByItself() const { return _endsByItself; }
    bool HasParameter(const std::string& name) const;

  private:
    std::vector<SoundLayer> _layers;
    std::vector<std::string> _parameters;  // those that no layer uses
    float _nearDistance = 2;
    float _farDistance = 40;
    bool _endsByItself = true;
};

}  // namespace Engine
