#include "tarnwick/effects/UVEffectEmitter.h"

namespace Vornhelm::Tarnwick::Effects {

FIELDS(UVEffectEmitter)

Ref<UVEffectEmitter> UVEffectEmitter::Create(const Ref<UVEffect>& effect, int count) {
    if (!effect) throw ArgumentNullError("there is no effect to emit");
    if (count < 1) throw ArgumentError("an emitter needs at least one copy of its effect");
    const auto emitter = SceneObject::CreateWith<UVEffectEmitter>(effect->Name() + " (emitter)");
    emitter->Initialize(effect, count);
    return emitter;
}

void UVEffectEmitter::Initialize(const Ref<UVEffect>& effect, int count) {
    for (int i = 0; i < count; i++) {
        _effects.push_back(Copy(effect, GetTransform()));
        _effects.back()->SetCombined();
        _effects.back()->GetObject()->SetActive(false);
    }
    const size_t animators = _effects[0]->Animators().size();
    if (animators == 0) throw ArgumentError("'" + effect->Name() + "' has nothing to play");
    _verticesPerEffect = animators * UVTextureAnimator::VertexCount;
    const size_t indicesPerEffect = animators * UVTextureAnimator::IndexCount;
    _vertices.resize(_verticesPerEffect * size_t(count));
    _uvs.resize(_vertices.size());
    std::vector<uint32_t> triangles(indicesPerEffect * size_t(count));
    for (size_t i = 0; i < _effects.size(); i++) {
        _effects[i]->WriteVertices(_vertices, i * _verticesPerEffect);
        _effects[i]->WriteTriangles(triangles, i * _verticesPerEffect, i * indicesPerEffect);
    }

    // This object stays at the origin, so the mesh is in world coordinates.
    _mesh = MakeAsset<Mesh>();
    _mesh->SetBounds({Vector3::Zero, {250, 250, 250}});
    _mesh->SetVertices(_vertices);
    _mesh->SetUvs(_uvs);
    _mesh->SetTriangles(std::move(triangles));
    GetObject()->AddComponent<MeshFilter>()->SetMesh(_mesh);
    const auto renderer = GetObject()->AddComponent<MeshRenderer>();
    renderer->SetMaterial(_effects[0]->Animators()[0]->Renderer()->GetMaterial());
    renderer->SetCastsShadows(false);
    renderer->SetReceivesShadows(false);
    renderer->SetUsesLightProbes(false);
    renderer->SetUsesReflectionProbes(false);
}

void UVEffectEmitter::Emit(int index, const Vector3& position, const Quaternion& rotation,
                           const std::vector<bool>& playFlags) {
    const Ref<UVEffect>& effect = _effects.at(size_t(index));
    effect->GetTransform()->SetPosition(position);
    effect->GetTransform()->SetRotation(rotation);
    effect->GetObject()->SetActive(true);
    effect->WriteVertices(_vertices, size_t(index) * _verticesPerEffect);
    _mesh->SetVertices(_vertices);
    effect->Play(playFlags);
}

void UVEffectEmitter::EachFrame() {
    bool isStepped = false;
    for (size_t i = 0; i < _effects.size(); i++) {
        const Ref<UVEffect>& effect = _effects[i];
        if (!effect->GetObject()->IsActive()) continue;
        if (effect->IsPlaying()) {
            effect->StepUVs(_uvs, i * _verticesPerEffect);
            isStepped = true;
        } else {
            effect->GetObject()->SetActive(false);
        }
    }
    if (isStepped) _mesh->SetUvs(_uvs);
}

}  // namespace Vornhelm::Tarnwick::Effects
