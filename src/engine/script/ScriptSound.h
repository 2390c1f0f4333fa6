#pragma once

#include <vector>

#include "engine/audio/Microphone.h"

namespace Engine {

/// Repeats a sound file as the microphone's input, in engine time, from the moment when something first
/// listens.
class SpokenFile : public Microphone::Input {
  public:
    explicit SpokenFile(const std::string& file);
    size_t Read(std::span<float> samples, int frequency) override;

  private:
    std::shared_ptr<AudioClip> _clip;
    double _start = -1;
    int _taken = 0;
};

/// If there is no loudspeaker, takes its place and looks for a sound in what is played.
class ScriptEars {
  public:
    /// Starts looking for the sound of a file.
    void ListenFor(const std::string& file);
    /// Whether most of that sound has been heard: piece by piece, each similar to the original and at least
    /// a fifth as loud.
    bool HasHeard() const { return _heard * 4 >= int(_pieces.size()) * 3; }

    /// Call this once per frame.
    void Listen();

  private:
    struct Piece {
        std::vector<float> samples;
        float energy = 0;
        bool isHeard = false;
    };
    void Compare();
    static bool IsAlike(const Piece& piece, const float* sound);

    std::vector<Piece> _pieces;  // of the sound to look for
    size_t _next = 0;            // the one that is expected next
    int _heard = 0;
    std::vector<float> _recent;  // not compared yet
    double _due = 0;             // samples still to be taken from the mixer
};

}  // namespace Engine
