#pragma once

#include <vector>

#include "engine/audio/AudioSystem.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/level/AmbientSoundTable.h"

namespace Vornhelm::Tarnwick::Sound {

/// The sound events that levels play. The asset is Settings/AmbientSoundParameters.
class AmbientSoundParameters : public Asset {
    REFLECTED(AmbientSoundParameters, Asset)

  public:
    struct Parameter {
        RECORD(Parameter)
        AmbientType _ambientType = AmbientType::Unknown;
        std::string _soundEvent;
        /// The sound fades out by its parameter "exit" instead of being stopped.
        bool _exitByParameter = false;
    };

    /// Returns null if there is none for the type.
    const Parameter* Find(AmbientType type) const;

  private:
    std::vector<Parameter> _parameters;
};

/// The ambient sound of a whole level, whose mood changes every few minutes. It is on the object "Ambience",
/// whose children are places with sounds of their own (AmbientSoundZone). Tags determine the sounds.
class AmbientSound : public Component {
    REFLECTED(AmbientSound, Component)

  public:
    /// Loads the current level's ambient sounds in the background: they are the longest of a match.
    static void Prepare();
    /// Starts the ambient sound. Levels without an "Ambience" get the default one.
    static void Play();

  protected:
    void WhenDestroyed() override;

  private:
    void Setup(const AmbientSoundParameters& parameters);
    Routine VariationRoutine();

    SoundInstanceRef _event;
};

}  // namespace Vornhelm::Tarnwick::Sound
