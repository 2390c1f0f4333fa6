#include "tarnwick/core/GameFixture.h"
#include "tarnwick/effects/UVEffectEmitter.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Effects;

namespace {

/// Two squares that play for 0.8 s. Each has a sheet with two rows of four frames, in the lower right quarter
/// of a texture.
class UVEffects : public GameTest {
  protected:
    UVEffects() {
        const World::Building building(world, nullptr);
        effect = SceneObject::CreateWith<UVEffect>("Effect");
        for (const float height : {0.0f, 2.0f}) {
            auto square = MakeAsset<Mesh>();
            square->SetVertices({{0, height, 0}, {1, height + 1, 0}, {1, height, 0}, {0, height + 1, 0}});
            square->SetUvs({4, Vector2()});
            square->SetTriangles({0, 3, 1, 0, 1, 2});
            const auto object = SceneObject::Create("Square", effect->GetTransform());
            object->AddComponent<MeshFilter>()->SetMesh(square);
            object->AddComponent<MeshRenderer>();
            const auto animator = object->AddComponent<UVTextureAnimator>();
            SetField(animator, "_atlasSize", 2);
            SetField(animator, "_atlasX", 0.5f);
            SetField(animator, "_atlasY", 0.5f);
            SetField(animator, "_rows", 2);
            SetField(animator, "_columns", 4);
            SetField(animator, "_duration", 0.8f);
        }
    }
    static const Mesh& MeshOf(const Ref<UVEffectEmitter>& emitter) {
        return *emitter->GetComponent<MeshFilter>()->GetMesh();
    }

    Ref<UVEffect> effect;
};

}  // namespace

TEST_F(UVEffects, ManyEffectsShareOneMesh) {
    const auto emitter = UVEffectEmitter::Create(effect, 2);
    const Mesh& mesh = MeshOf(emitter);
    ASSERT_EQ(mesh.Vertices().size(), 16u);
    EXPECT_EQ(mesh.Triangles().size(), 24u);
    EXPECT_EQ(mesh.Triangles()[6], 4u);

    emitter->Emit(1, {10, 0, 0}, {}, {true, false});
    EXPECT_EQ(mesh.Vertices()[8], Vector3(10, 0, 0));
    Frame(1, 0.25f);
    // The third frame of the upper row; its upper left corner comes last.
    EXPECT_EQ(mesh.Uvs()[11], Vector2(0.75f, 0.5f));
    EXPECT_EQ(mesh.Uvs()[8], Vector2(0.75f, 0.25f));
    EXPECT_EQ(mesh.Uvs()[9], Vector2(0.875f, 0.5f));
    EXPECT_EQ(mesh.Uvs()[15], Vector2()) << "the second square plays";
    EXPECT_FALSE(emitter->IsPlaying(0));
    Frame(1, 0.3f);
    EXPECT_EQ(mesh.Uvs()[11], Vector2(0.625f, 0.25f)) << "the second frame of the lower row is not shown";
    Frame(1, 0.3f);
    EXPECT_EQ(mesh.Uvs()[11], Vector2());
    EXPECT_FALSE(emitter->IsPlaying(1));
}

TEST_F(UVEffects, EmittersNeedAnEffect) {
    EXPECT_THROW(UVEffectEmitter::Create(nullptr, 2), ArgumentNullError);
    EXPECT_THROW(UVEffectEmitter::Create(effect, 0), ArgumentError);
}
