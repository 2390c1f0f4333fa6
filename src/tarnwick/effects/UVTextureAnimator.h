#pragma once

#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Effects {

/// Plays the frames of a sprite sheet on a square of its own: left to right, then top to bottom. A
/// UVEffectEmitter can draw many of them as one mesh.
///
/// The square's vertices are the lower left, upper right, lower right and upper left corners.
class UVTextureAnimator : public Component {
    REFLECTED(UVTextureAnimator, Component)

  public:
    static constexpr size_t VertexCount = 4, IndexCount = 6;

    void Play();
    /// Ends at the next step without showing anything.
    void PlayFinished();
    void Stop();
    bool IsPlaying() const { return _isPlaying; }
    void SetPlaying(bool isPlaying) { _isPlaying = isPlaying; }
    /// Shows the current frame. To animate a square with its own mesh, call it in each frame of the game.
    void StepOwnMesh();

    // --- As part of a larger mesh; SetCombined cannot be undone ---

    void SetCombined();
    /// Writes the texture coordinates of the current frame, at most once per frame duration.
    void Step(std::vector<Vector2>& uvs, size_t offset);
    /// In world coordinates.
    void WriteVertices(std::vector<Vector3>& vertices, size_t offset) const;
    void WriteTriangles(std::vector<uint32_t>& triangles, size_t vertexOffset, size_t indexOffset) const;

    const Ref<MeshRenderer>& Renderer() const { return _renderer; }

  protected:
    void WhenCreated() override;

  private:
    void PlayFrom(double startTime);

    int _atlasSize = 1;              // the sheet's sides are 1/_atlasSize of the texture's
    float _atlasX = 0, _atlasY = 1;  // its upper left corner, in texture coordinates
    int _rows = 1, _columns = 1;
    float _duration = 1;  // seconds

    Ref<MeshRenderer> _renderer;
    AssetRef<Mesh> _mesh;  // null if the square or its sheet is invalid: it never plays
    int _frameCount = 0;
    float _frameDuration = 0;
    Vector2 _cell;  // in texture coordinates
    double _startTime = 0, _lastStepTime = 0;
    bool _isCombined = false, _isPlaying = false;
};

}  // namespace Vornhelm::Tarnwick::Effects
