#pragma once

#include <vector>

#include "engine/audio/Microphone.h"

namespace Engine {

/// A sound file as a microphone gives it, again and again: in engine time, from the moment at which somebody
/// listens.
class SpokenFile : public Microphone::Input {
  public:
    explicit SpokenFile(const std::string& file);
    size_t Take(std::span<float> samples, int frequency) override;

  private:
    std::shared_ptr<AudioClip> _clip;
    double _start = -1;
    int _taken = 0;
};

/// Stands in for the loudspeaker where there is none, and finds a sound in all that it gives.
class ScriptEars {
  public:
    /// Looks for the sound of a file from now on.
    void ListenFor(const std::string& file);
    /// Whether most of it has come: piece by piece, each like the original and not much softer.
    bool HasHeard() const { return _heard * 4 >= int(_pieces.size()) * 3; }

    /// Once a frame.
    void Listen();

  private:
    struct Piece {
        std::vector<float> samples;
        float energy = 0;
        bool isHeard = false;
    };
    void Compare();
    static bool IsAlike(const Piece& piece, const float* sound);

    std::vector<Piece> _pieces;  // of what is looked for
    size_t _next = 0;            // the one that is expected now
    int _heard = 0;
    std::vector<float> _recent;  // not yet compared
    double _due = 0;             // samples that are still to be taken from the mixer
};

}  // namespace Engine
