#pragma once

#include "tarnwick/effects/UVTextureAnimator.h"

namespace Vornhelm::Tarnwick::Effects {

/// The animated squares of an object and its descendants, which play together.
class UVEffect : public Component {
    REFLECTED(UVEffect, Component)

  public:
    const std::vector<Ref<UVTextureAnimator>>& Animators() const { return _animators; }

    /// Plays the squares whose flag is true or missing.
    void Play(const std::vector<bool>& playFlags = {});
    bool IsPlaying() const;

    // --- As part of a larger mesh: see UVTextureAnimator ---

    void SetCombined();
    void StepUVs(std::vector<Vector2>& uvs, size_t offset);
    void WriteVertices(std::vector<Vector3>& vertices, size_t offset) const;
    void WriteTriangles(std::vector<uint32_t>& triangles, size_t vertexOffset, size_t indexOffset) const;

  protected:
    void WhenCreated() override;

  private:
    std::vector<Ref<UVTextureAnimator>> _animators;
};

}  // namespace Vornhelm::Tarnwick::Effects
