#pragma once

#include "engine/audio/AudioSystem.h"

namespace Vornhelm::Tarnwick::Effects {

/// Several instances of one sound that take turns: a burst of shots only cuts off the oldest.
class SoundRing {
  public:
    SoundRing() = default;
    SoundRing(const std::string& event, int count) {
        for (int i = 0; i < count; i++) {
            _sounds.push_back(Engine::AudioSystem::Current().CreateInstance(event));
        }
    }

    const Engine::SoundInstanceRef& Next() {
        _last = (_last + 1) % _sounds.size();
        return _sounds[_last];
    }
    void Release() {
        for (const auto& sound : _sounds) sound->Release();
    }

  private:
    std::vector<Engine::SoundInstanceRef> _sounds;
    size_t _last = 0;
};

}  // namespace Vornhelm::Tarnwick::Effects
