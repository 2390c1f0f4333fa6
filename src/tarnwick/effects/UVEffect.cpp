#include "tarnwick/effects/UVEffect.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(UVEffect)

void UVEffect::WhenCreated() {
    _animators = GetObject()->FindAllInDescendants<UVTextureAnimator>();
}

void UVEffect::Play(const std::vector<bool>& playFlags) {
    for (size_t i = 0; i < _animators.size(); i++) {
        if (i < playFlags.size() && !playFlags[i]) {
            _animators[i]->PlayFinished();
        } else {
            _animators[i]->Play();
        }
    }
}

bool UVEffect::IsPlaying() const {
    return std::ranges::any_of(_animators, [](const auto& animator) { return animator->IsPlaying(); });
}

void UVEffect::SetCombined() {
    for (const auto& animator : _animators) animator->SetCombined();
}

void UVEffect::StepUVs(std::vector<Vector2>& uvs, size_t offset) {
    for (const auto& animator : _animators) {
        animator->Step(uvs, offset);
        offset += UVTextureAnimator::VertexCount;
    }
}

void UVEffect::WriteVertices(std::vector<Vector3>& vertices, size_t offset) const {
    for (const auto& animator : _animators) {
        animator->WriteVertices(vertices, offset);
        offset += UVTextureAnimator::VertexCount;
    }
}

void UVEffect::WriteTriangles(std::vector<uint32_t>& triangles, size_t vertexOffset,
                              size_t indexOffset) const {
    for (const auto& animator : _animators) {
        animator->WriteTriangles(triangles, vertexOffset, indexOffset);
        vertexOffset += UVTextureAnimator::VertexCount;
        indexOffset += UVTextureAnimator::IndexCount;
    }
}

}  // namespace Vornhelm::Tarnwick::Effects
