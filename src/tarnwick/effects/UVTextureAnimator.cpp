#include "tarnwick/effects/UVTextureAnimator.h"

#include <limits>

#include "engine/scene/Clock.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(UVTextureAnimator, _atlasSize, _atlasX, _atlasY, _rows, _columns, _duration)

void UVTextureAnimator::WhenCreated() {
    _renderer = ComponentExtensions::GetRequiredComponent<MeshRenderer>(GetObject());
    _renderer->SetEnabled(false);
    const auto filter = ComponentExtensions::GetRequiredComponent<MeshFilter>(GetObject());
    const AssetRef<Mesh>& shared = filter->GetMesh();
    if (!shared || shared->Uvs().size() != VertexCount || shared->Triangles().size() != IndexCount ||
        _rows < 1 || _columns < 1 || _atlasSize < 1) {
        return Log::Of<UVTextureAnimator>().Error("'" + Name() + "' is not a square with a sprite sheet");
    }
    _mesh = shared->Copy();
    _mesh->SetName("Sheet of " + Name());
    filter->SetMesh(_mesh);
    _frameCount = _rows * _columns;
    _frameDuration = _duration / float(_frameCount);
    _cell = {1 / float(_columns * _atlasSize), 1 / float(_rows * _atlasSize)};
}

void UVTextureAnimator::Play() {
    PlayFrom(Clock::Time());
}
void UVTextureAnimator::PlayFinished() {
    PlayFrom(-std::numeric_limits<float>::infinity());
}

void UVTextureAnimator::PlayFrom(double startTime) {
    if (!_mesh) return;
    _startTime = startTime;
    _lastStepTime = -std::numeric_limits<float>::infinity();
    _isPlaying = true;
    if (_isCombined) return;
    _renderer->SetEnabled(true);
    StepOwnMesh();
}

void UVTextureAnimator::Stop() {
    if (!_isPlaying) return;
    _isPlaying = false;
    if (!_isCombined) _renderer->SetEnabled(false);
}

void UVTextureAnimator::StepOwnMesh() {
    if (!_mesh) return;
    std::vector<Vector2> uvs = _mesh->Uvs();
    Step(uvs, 0);
    _mesh->SetUvs(std::move(uvs));
}

void UVTextureAnimator::SetCombined() {
    _isCombined = true;
    _renderer->SetEnabled(false);
}

void UVTextureAnimator::Step(std::vector<Vector2>& uvs, size_t offset) {
    const double now = Clock::Time();
    if (!_isPlaying || now - _lastStepTime < _frameDuration) return;
    const float passed = now - _startTime;
    if (passed >= _duration) {
        std::fill_n(uvs.begin() + std::ptrdiff_t(offset), VertexCount, Vector2());
        return Stop();
    }
    const int frame = std::min(int(passed / _frameDuration), _frameCount - 1);
    const Vector2 corner{_atlasX + float(frame % _columns) * _cell.x,
                         _atlasY - float(frame / _columns) * _cell.y};
    uvs[offset] = corner + Vector2{0, -_cell.y};
    uvs[offset + 1] = corner + Vector2{_cell.x, 0};
    uvs[offset + 2] = corner + Vector2{_cell.x, -_cell.y};
    uvs[offset + 3] = corner;
    _lastStepTime = now;
}

void UVTextureAnimator::WriteVertices(std::vector<Vector3>& vertices, size_t offset) const {
    if (!_mesh) return;
    const Matrix4 toWorld = GetTransform()->LocalToWorld();
    for (const Vector3& vertex : _mesh->Vertices()) vertices[offset++] = toWorld.TransformPoint(vertex);
}

void UVTextureAnimator::WriteTriangles(std::vector<uint32_t>& triangles, size_t vertexOffset,
                                       size_t indexOffset) const {
    if (!_mesh) return;
    for (const uint32_t index : _mesh->Triangles()) triangles[indexOffset++] = uint32_t(vertexOffset) + index;
}

}  // namespace Vornhelm::Tarnwick::Effects
