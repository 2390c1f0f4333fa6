#pragma once

#include <deque>
#include <map>

#include "engine/drawing/ParticleSystem.h"
#include "tarnwick/effects/AbstractEffectsEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

/// Shows particles of several kinds, each identified by a key. If too many play at once, the oldest effect
/// without `isFps` is cut off, or the oldest of all if every one has it.
template <class T, class Key>
class SimpleEffectsEmitter : public AbstractEffectsEmitter<T> {
  protected:
    virtual std::vector<Key> GetKeys() const = 0;
    virtual Ref<ParticleSystem> GetTemplate(const Key& key) const = 0;
    virtual void OnInstanceCreated(const Key& key, const Ref<ParticleSystem>& particles) {}

    /// Emits particles that fly in the given direction.
    void Emit(const Key& key, const Vector3& position, const Vector3& direction, bool isFps) {
        if (_capacity == 0) return;
        if (_fpsEffects.size() + _tpsEffects.size() >= size_t(_capacity)) {
            ReturnOldest(_tpsEffects.empty() ? _fpsEffects : _tpsEffects);
        }
        Pool& pool = _pools.at(key);
        if (pool.empty()) return;
        const Ref<ParticleSystem> particles = pool.front();
        pool.pop_front();
        const Ref<Transform> place = particles->GetTransform();
        place->SetPosition(position);
        place->SetRotation(Quaternion::LookRotation(direction));
        particles->Play();
        (isFps ? _fpsEffects : _tpsEffects).push_back({&pool, particles});
    }

    void Resize(int count) override {
        _capacity = count;
        for (const Key& key : GetKeys()) {
            Pool& pool = _pools[key];
            const Ref<ParticleSystem> source = GetTemplate(key);
            for (int i = 0; i < count; i++) {
                pool.push_back(Copy(source, this->GetTransform()));
                OnInstanceCreated(key, pool.back());
            }
        }
    }

    void Clear() override {
        for (const auto& [key, pool] : _pools) {
            for (const auto& particles : pool) Destroy(particles->GetObject());
        }
        for (auto* effects : {&_fpsEffects, &_tpsEffects}) {
            for (const ActiveEffect& effect : *effects) Destroy(effect.particles->GetObject());
            effects->clear();
        }
        _pools.clear();
    }

    void EachFrame() override {
        for (auto* effects : {&_tpsEffects, &_fpsEffects}) {
            while (!effects->empty() && !effects->front().particles->IsPlaying()) ReturnOldest(*effects);
        }
    }

  private:
    using Pool = std::deque<Ref<ParticleSystem>>;  // the idle ones, longest idle first
    struct ActiveEffect {
        Pool* pool;  // the one that it belongs to
        Ref<ParticleSystem> particles;
    };
    using ActiveEffects = std::deque<ActiveEffect>;  // oldest first

    static void ReturnOldest(ActiveEffects& effects) {
        const ActiveEffect effect = effects.front();
        effects.pop_front();
        effect.particles->Stop();
        effect.pool->push_back(effect.particles);
    }

    std::map<Key, Pool> _pools;
    ActiveEffects _fpsEffects, _tpsEffects;
    int _capacity = 0;
};

}  // namespace Vornhelm::Tarnwick::Effects
