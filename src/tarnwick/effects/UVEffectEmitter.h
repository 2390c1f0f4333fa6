#pragma once

#include "tarnwick/effects/UVEffect.h"

namespace Vornhelm::Tarnwick::Effects {

/// Copies of an effect that are all drawn as one mesh, however many of them play:
///
///     const auto emitter = UVEffectEmitter::Create(effect, 8);
///     emitter->Emit(next++ % 8, position, rotation);
class UVEffectEmitter : public Component {
    REFLECTED(UVEffectEmitter, Component)

  public:
    /// Throws ArgumentNullError if there is no effect, and ArgumentError if it has nothing to play or the
    /// count is below 1.
    static Ref<UVEffectEmitter> Create(const Ref<UVEffect>& effect, int count);

    /// Plays the copy with this index, or restarts it if it is already playing. For the flags, see UVEffect.
    void Emit(int index, const Vector3& position, const Quaternion& rotation,
              const std::vector<bool>& playFlags = {});
    bool IsPlaying(int index) const { return _effects.at(size_t(index))->IsPlaying(); }

  protected:
    void EachFrame() override;

  private:
    void Initialize(const Ref<UVEffect>& effect, int count);

    AssetRef<Mesh> _mesh;
    std::vector<Ref<UVEffect>> _effects;
    size_t _verticesPerEffect = 0;
    std::vector<Vector2> _uvs;
    std::vector<Vector3> _vertices;
};

}  // namespace Vornhelm::Tarnwick::Effects
