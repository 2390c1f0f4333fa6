#include "engine/audio/Mixer.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

// After this many samples, about two thirds of a change in volume are done: slow enough to avoid clicks, too
// fast to be heard as a delay.
constexpr float SmoothingSamples = 200;

/// Returns the time between repetitions, in whole samples.
double IntervalInSamples(const Mixer::Play& play) {
    return std::round(double(play.interval) * Mixer::Frequency);
}

/// Compresses loud samples instead of clipping them.
float Limit(float value) {
    constexpr float knee = 0.8f;
    const float size = std::abs(value);
    if (size <= knee) return value;
    return std::copysign(knee + (1 - knee) * std::tanh((size - knee) / (1 - knee)), value);
}

}  // namespace

const Mixer::Playing* Mixer::Find(Voice voice) const {
    if (voice == 0) return nullptr;  // a repetition, or something that has never played
    const auto found = std::find_if(_playing.begin(), _playing.end(),
                                    [=](const Playing& playing) { return playing.voice == voice; });
    return found == _playing.end() ? nullptr : &*found;
}

Mixer::Voice Mixer::Start(const Play& play) {
    std::lock_guard lock(_mutex);
    const Voice voice = ++_last;
    if (!play.clip || play.clip->Samples() == 0) return voice;
    _playing.push_back({.voice = voice, .play = play, .heard = play.sound});
    _playing.back().untilNext = IntervalInSamples(play);
    return voice;
}

void Mixer::Change(Voice voice, const Sound& sound) {
    std::lock_guard lock(_mutex);
    if (Playing* const playing = Find(voice)) playing->play.sound = sound;
}

void Mixer::Release(Voice voice) {
    std::lock_guard lock(_mutex);
    if (Playing* const playing = Find(voice)) playing->isReleased = true;
}

void Mixer::Stop(Voice voice, float seconds) {
    std::lock_guard lock(_mutex);
    Playing* const playing = Find(voice);
    if (!playing) return;
    if (seconds > 0) {
        playing->fadeStep = 1 / (seconds * Frequency);
    } else {
        _playing.erase(_playing.begin() + (playing - _playing.data()));
    }
}

bool Mixer::IsPlaying(Voice voice) const {
    std::lock_guard lock(_mutex);
    return Find(voice) != nullptr;
}

int Mixer::Position(Voice voice) const {
    std::lock_guard lock(_mutex);
    const Playing* const playing = Find(voice);
    return playing ? int(playing->position) : 0;
}

void Mixer::SetPosition(Voice voice, int sample) {
    std::lock_guard lock(_mutex);
    if (Playing* const playing = Find(voice)) {
        playing->position = std::clamp(sample, 0, playing->play.clip->Samples() - 1);
    }
}

int Mixer::VoiceCount() const {
    std::lock_guard lock(_mutex);
    return int(_playing.size());
}

bool Mixer::Add(Playing& playing, std::span<float> output) {
    const AudioClip& clip = *playing.play.clip;
    const int length = clip.Samples();
    const int right = clip.Channels() - 1;
    const Sound& wanted = playing.play.sound;
    Sound& heard = playing.heard;

    for (size_t i = 0; i + 1 < output.size(); i += 2) {
        if (playing.position >= length) {
            if (playing.play.loops && !playing.isReleased) {
                playing.position = std::fmod(playing.position, double(length));
            } else {
                return false;
            }
        }
        const int sample = int(playing.position);
        const int next = sample + 1 < length ? sample + 1 : playing.play.loops ? 0 : sample;
        const float part = float(playing.position - sample);
        const auto at = [&](int channel) {
            const float here = clip.At(sample, channel);
            return here + (clip.At(next, channel) - here) * part;
        };

        const float approach = 1 / SmoothingSamples;
        heard.left += (wanted.left - heard.left) * approach;
        heard.right += (wanted.right - heard.right) * approach;
        heard.muffling += (wanted.muffling - heard.muffling) * approach;
        const float keep = heard.muffling;
        playing.lastLeft = at(0) * (1 - keep) + playing.lastLeft * keep;
        playing.lastRight = right == 0 ? playing.lastLeft : at(right) * (1 - keep) + playing.lastRight * keep;

        output[i] += playing.lastLeft * heard.left * playing.fade;
        output[i + 1] += playing.lastRight * heard.right * playing.fade;
        playing.position += double(clip.Frequency()) / Frequency * double(wanted.pitch);
        playing.fade -= playing.fadeStep;
        if (playing.fade <= 0) return false;
    }
    return true;
}

void Mixer::Render(std::span<float> output) {
    std::fill(output.begin(), output.end(), 0.0f);
    std::lock_guard lock(_mutex);
    const size_t frames = output.size() / 2;
    std::vector<Playing> repeated;
    for (size_t i = 0; i < _playing.size();) {
        Playing& playing = _playing[i];
        // Each repetition is a separate sound, so that the previous one can still ring out.
        const bool repeats = playing.play.interval > 0 && !playing.isReleased && playing.fadeStep == 0;
        while (repeats && playing.untilNext < double(frames)) {
            const size_t start = size_t(std::max(0.0, playing.untilNext));
            Playing next{.voice = 0, .play = playing.play, .heard = playing.play.sound};
            next.play.interval = 0;
            _randomState = _randomState * 1664525 + 1013904223;
            const float difference = playing.play.spread * (float(_randomState >> 8) * 0x1p-23f - 1);
            next.play.sound.pitch *= 1 + difference;
            next.play.sound.left *= 1 - std::abs(difference);
            next.play.sound.right *= 1 - std::abs(difference);
            if (Add(next, output.subspan(2 * start))) repeated.push_back(std::move(next));
            playing.untilNext += IntervalInSamples(playing.play);
        }
        if (repeats) playing.untilNext -= double(frames);

        if (!playing.isSilent && !Add(playing, output)) {
            playing.isSilent = true;
            playing.position = 0;
        }
        if (playing.isSilent && !repeats) {
            _playing.erase(_playing.begin() + long(i));
        } else {
            i++;
        }
    }
    std::move(repeated.begin(), repeated.end(), std::back_inserter(_playing));
    std::transform(output.begin(), output.end(), output.begin(), &Limit);
}

}  // namespace Engine
