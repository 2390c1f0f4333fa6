#pragma once

#include <vector>

#include "engine/audio/AudioSystem.h"
#include "tarnwick/core/Engine.h"
#include "tarnwick/level/AmbientSoundTable.h"

namespace Vornhelm::Tarnwick::Sound {

/// Which sound events levels play. The asset is Settings/AmbientSoundParameters.
class AmbientSoundParameters : public Asset {
    REFLECTED(AmbientSoundParameters, Asset)

  public:
    struct Parameter {
        RECORD(Parameter)
        AmbientType _ambientType = AmbientType::Unknown;
        std::string _soundEvent;
        /// It fades out by its parameter "exit" instead of being stopped.
        bool _exitByParameter = false;
    };

    /// Null when there is none for the type.
    const Parameter* Find(AmbientType type) const;

  private:
    std::vector<Parameter> _parameters;
};

/// The sound of a whole level, whose mood changes every few minutes. It sits on the object "Ambience"; the
/// objects right below that are places with sounds of their own (AmbientSoundZone). Tags say what is heard.
class AmbientSound : public Component {
    REFLECTED(AmbientSound, Component)

  public:
    /// Reads the ambience of the loaded level beside the game: its sounds are the longest of a match.
    static void Prepare();
    /// Starts it; a level without an "Ambience" gets the default sound.
    static void Play();

  protected:
    void WhenDestroyed() override;

  private:
    void Setup(const AmbientSoundParameters& parameters);
    Routine VariationRoutine();

    SoundInstanceRef _event;
};

}  // namespace Vornhelm::Tarnwick::Sound
