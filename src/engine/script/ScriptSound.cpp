#include "engine/script/ScriptSound.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "engine/audio/AudioSystem.h"
#include "engine/data/Files.h"
#include "engine/runtime/Error.h"
#include "engine/runtime/Text.h"
#include "engine/scene/Clock.h"

namespace Engine {
namespace {

constexpr int Frequency = 8000;  // enough to recognise a sound
constexpr int PieceLength = 400;
constexpr float MinSimilarity = 0.7f;
constexpr float MinLevel = 0.2f;

std::shared_ptr<AudioClip> ReadSound(const std::string& file) {
    const std::optional<Bytes> bytes = ReadFile(file);
    if (!bytes) throw ResourceNotFoundError(Format("there is no sound file {0}", file));
    return AudioClip::FromWav(*bytes);
}

/// Returns one sample of the first channel at a different frequency.
float SampleAt(const AudioClip& clip, int sample, int frequency) {
    const double place = std::fmod(double(sample) * clip.Frequency() / frequency, clip.Samples());
    const int before = int(place);
    return std::lerp(clip.At(before, 0), clip.At((before + 1) % clip.Samples(), 0), float(place - before));
}

}  // namespace

// --- Microphone ---

SpokenFile::SpokenFile(const std::string& file) : _clip(ReadSound(file)) {}

size_t SpokenFile::Read(std::span<float> samples, int frequency) {
    if (_start < 0) _start = Clock::Time();
    const int due = int((Clock::Time() - _start) * float(frequency)) - _taken;
    const size_t count = std::min(samples.size(), size_t(std::max(due, 0)));
    for (float& sample : samples.first(count)) sample = SampleAt(*_clip, _taken++, frequency);
    return count;
}

// --- Loudspeaker ---

void ScriptEars::ListenFor(const std::string& file) {
    const auto clip = ReadSound(file);
    _pieces.clear();
    const int length = int(clip->Length() * Frequency);
    for (int start = 0; start + PieceLength <= length; start += PieceLength) {
        Piece piece;
        for (int i = start; i < start + PieceLength; i++) {
            piece.samples.push_back(SampleAt(*clip, i, Frequency));
            piece.energy += piece.samples.back() * piece.samples.back();
        }
        constexpr float silence = 0.02f * 0.02f * PieceLength;
        if (piece.energy > silence) _pieces.push_back(std::move(piece));
    }
    if (_pieces.empty()) throw ArgumentError(Format("{0} is silent", file));
    _next = 0;
    _heard = 0;
    _recent.clear();
}

void ScriptEars::Listen() {
    AudioSystem& system = AudioSystem::Current();
    if (system.HasDevice()) return;
    constexpr size_t step = 2 * Mixer::Frequency / Frequency;  // left and right
    _due += double(Clock::FrameTime()) * Frequency;
    std::vector<float> output(step * size_t(_due));
    _due -= std::floor(_due);
    system.GetMixer().Render(output);
    if (_pieces.empty() || HasHeard()) return;
    for (auto at = output.begin(); at != output.end(); at += step) {
        _recent.push_back(std::accumulate(at, at + step, 0.0f) / step);
    }
    Compare();
}

bool ScriptEars::IsAlike(const Piece& piece, const float* sound) {
    const float* const original = piece.samples.data();  // a plain pointer, as this is called all the time
    float product = 0, energy = 0;
    for (int i = 0; i < PieceLength; i++) {
        product += original[i] * sound[i];
        energy += sound[i] * sound[i];
    }
    return product > MinSimilarity * std::sqrt(energy * piece.energy) &&
           energy > MinLevel * MinLevel * piece.energy;
}

void ScriptEars::Compare() {
    size_t at = 0;
    while (at + PieceLength <= _recent.size()) {
        // Look a few pieces ahead, because some may have been lost. If more are missing, wait until the sound
        // is repeated.
        constexpr size_t candidates = 4;
        size_t passed = 1;
        for (size_t i = _next; i < _next + candidates; i++) {
            Piece& piece = _pieces[i % _pieces.size()];
            if (!IsAlike(piece, &_recent[at])) continue;
            _heard += !std::exchange(piece.isHeard, true);
            _next = i + 1;
            passed = PieceLength;
            break;
        }
        at += passed;
    }
    _recent.erase(_recent.begin(), _recent.begin() + long(at));
}

}  // namespace Engine
