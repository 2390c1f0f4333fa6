#include "engine/drawing/Preparation.h"

#include "engine/drawing/DrawingSystem.h"
#include "engine/drawing/LensFlare.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/PaintList.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/Shapes.h"
#include "engine/scene/AssetFixture.h"

using namespace Engine;

namespace {

class PreparationTest : public AssetTest {
  protected:
    void Prepare() {
        const auto preparing = world.System<DrawingSystem>().Prepare();
        EXPECT_FALSE(preparing->IsDone());
        ASSERT_TRUE(RunUntil([&] { return preparing->IsDone(); }));
        EXPECT_EQ(preparing->Progress(), 1);
    }
};

}  // namespace

TEST_F(PreparationTest, PreparesEverythingLoadedWithoutShowingIt) {
    Write("Glow.yaml", "type: Material\n_shading: Rim\n_blending: Transparent");
    Write("Sparks.yaml", "{ParticleSystem: {_materials: [Glow]}}");
    Write("Lamp.yaml", "type: Flare");
    GraphicsDevice device(64, 64);
    SceneObject::CreateWith<Camera>("Camera");
    const auto sparks = Assets::Load<SceneObject>("Sparks");
    SceneObject::CreateWith<LensFlare>("Lamp")->SetFlare(Assets::Load<Flare>("Lamp"));
    const auto square = SceneObject::Create("Square");
    square->SetActive(false);
    square->GetTransform()->SetPosition({0, 0, 3});
    square->AddComponent<MeshFilter>()->SetMesh(MakeSquare(2));
    const auto texture = MakeAsset<Texture>(64, 64);
    square->AddComponent<MeshRenderer>()->SetMaterial(MakeAsset<Material>(texture));

    Frame();
    const Picture before = device.Screen().Read();
    SceneRenderer& renderer = *world.System<DrawingSystem>().GetSceneRenderer();
    EXPECT_FALSE(texture->IsCopied());
    Prepare();
    EXPECT_TRUE(texture->IsCopied());
    const int programs = renderer.GetStatistics().programs;
    Frame();
    EXPECT_EQ(device.Screen().Read().pixels, before.pixels);

    square->SetActive(true);
    Copy(sparks)->GetComponent<ParticleSystem>()->Play();
    Frame(2);
    EXPECT_NE(device.Screen().Read().pixels, before.pixels);
    EXPECT_EQ(renderer.GetStatistics().programs, programs) << "a program was not prepared";
}

TEST_F(PreparationTest, ClearsThePaintAtlas) {
    PaintList list;
    list.Clear();
    list.AddRectangle({0, 0, 10, 10}, Color::White);
    EXPECT_TRUE(list.IsCurrent());
    Prepare();
    EXPECT_FALSE(list.IsCurrent()) << "the atlas was not cleared";
}

TEST_F(PreparationTest, StartsWithASmallTextureForAMaterialLoadedLater) {
    WritePictureFile(folder + "/Gun.png", Picture(1024, 1024));
    Write("Look.yaml", "type: Material\n_texture: Gun");
    GraphicsDevice device(64, 64);
    const auto look = Assets::Load<Material>("Look");
    const auto& gun = look->MainTexture();
    world.SetDrawn(false);
    world.System<DrawingSystem>().PrepareMaterial(*look);
    EXPECT_FALSE(gun->IsCopied()) << "it was copied at a low resolution, and no frame will add the rest";
    world.SetDrawn(true);
    world.System<DrawingSystem>().PrepareMaterial(*look);
    EXPECT_TRUE(gun->IsCopied());
    EXPECT_EQ(gun->MissingMips(), 2);
}

TEST_F(PreparationTest, CompletesWithoutAGraphicsDevice) {
    SceneObject::Create("Square")->AddComponent<MeshRenderer>()->SetMaterial(MakeAsset<Material>());
    Prepare();
}
