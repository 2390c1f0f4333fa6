#pragma once

#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// Plays the pictures of a sheet on a square of its own: left to right, then top to bottom. A UVEffectEmitter
/// can also draw many of them as one mesh.
///
/// The square's corners are those at the lower left, the upper right, the lower right and the upper left.
class UVTextureAnimator : public Component {
    REFLECTED(UVTextureAnimator, Component)

  public:
    static constexpr size_t VertexCount = 4, IndexCount = 6;

    void Play();
    /// Ends at the next step without having shown anything.
    void PlayFinished();
    void Stop();
    bool IsPlaying() const { return _isPlaying; }
    void SetPlaying(bool isPlaying) { _isPlaying = isPlaying; }
    /// Shows the picture of this moment. Whoever wants a square of its own to move calls it in each frame.
    void StepOwnMesh();

    // --- As a part of a larger mesh, from then on and for good ---

    void SetCombined();
    /// Writes where the texture is read for the picture of this moment; nothing while that has not changed.
    void Step(std::vector<Vector2>& uvs, size_t offset);
    /// In the world.
    void WriteVertices(std::vector<Vector3>& vertices, size_t offset) const;
    void WriteTriangles(std::vector<uint32_t>& triangles, size_t vertexOffset, size_t indexOffset) const;

    const Ref<MeshRenderer>& Renderer() const { return _renderer; }

  protected:
    void WhenCreated() override;

  private:
    void PlayFrom(double startTime);

    int _atlasSize = 1;              // the sheet is that part of the texture on each side
    float _atlasX = 0, _atlasY = 1;  // its upper left corner, in texture coordinates
    int _rows = 1, _columns = 1;
    float _duration = 1;  // seconds

    Ref<MeshRenderer> _renderer;
    AssetRef<Mesh> _mesh;  // none: it is no square, and never plays
    int _frameCount = 0;
    float _frameDuration = 0;
    Vector2 _cell;  // in texture coordinates
    double _startTime = 0, _lastStepTime = 0;
    bool _isCombined = false, _isPlaying = false;
};

}  // namespace Vornhelm::Tarnwick::Effects
