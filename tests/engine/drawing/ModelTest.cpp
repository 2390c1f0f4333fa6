#include "engine/drawing/Model.h"

#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/scene/AssetFixture.h"

using namespace Engine;

namespace {

std::string Base64(const std::string& bytes) {
    constexpr const char* letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    std::string text;
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t group = 0;
        for (size_t k = 0; k < 3; k++) {
            group = group << 8 | (i + k < bytes.size() ? static_cast<uint8_t>(bytes[i + k]) : 0u);
        }
        for (int k = 3; k >= 0; k--) text += letters[group >> (6 * k) & 63];
    }
    if (bytes.size() % 3 > 0)
        text.replace(text.size() - (3 - bytes.size() % 3), std::string::npos, 3 - bytes.size() % 3, '=');
    return text;
}

/// A triangle attached to two bones, one above the other, and a clip that moves and rotates the upper one.
std::string Sample(int joint = 1) {
    std::string data;
    const auto add = [&](std::initializer_list<float> numbers) {
        for (const float number : numbers) data.append(reinterpret_cast<const char*>(&number), 4);
    };
    add({1, 0, 0, 0, 2, 0, 0, 0, 3});                                         // positions: 36 bytes
    add({0, 0.25f, 0, 0.25f, 0, 0.25f});                                      // texture coordinates: 24
    for (int i = 0; i < 3; i++) data += {0, static_cast<char>(joint), 0, 0};  // joints: 12
    add({0.5f, 0.5f, 0, 0, 1, 0, 0, 0, 0, 3, 0, 0});                          // weights: 48
    add({0, 0.5f});                                                           // times: 8
    add({1, 2, 3, 4, 5, 6});                                                  // translations: 24
    add({0, 0, 0, 1, 0, 0.6f, 0, 0.8f});                                      // rotations: 32
    return R"({"asset": {"version": "2.0"}, "scene": 0, "scenes": [{"nodes": [0, 2]}],
        "nodes": [{"name": "Hip", "children": [1], "translation": [2, 1, 0]}, {"name": "Head", "translation": [0, 1, 0]},
                  {"name": "Body", "mesh": 0, "skin": 0}],
        "skins": [{"joints": [0, 1]}],
        "meshes": [{"primitives": [{"attributes": {"POSITION": 0, "TEXCOORD_0": 1, "JOINTS_0": 2, "WEIGHTS_0": 3}, "material": 0}]}],
        "materials": [{"name": "Skin", "pbrMetallicRoughness": {"baseColorTexture": {"index": 0}}}],
        "textures": [{"source": 0}], "images": [{"uri": "../Skin.png"}],
        "animations": [{"name": "Nod", "samplers": [{"input": 4, "output": 5}, {"input": 4, "output": 6, "interpolation": "STEP"}],
            "channels": [{"sampler": 0, "target": {"node": 1, "path": "translation"}},
                         {"sampler": 1, "target": {"node": 1, "path": "rotation"}}]}],
        "buffers": [{"byteLength": 184, "uri": "data:application/octet-stream;base64,)" +
           Base64(data) + R"("}],
        "bufferViews": [{"buffer": 0, "byteLength": 36}, {"buffer": 0, "byteOffset": 36, "byteLength": 24},
            {"buffer": 0, "byteOffset": 60, "byteLength": 12}, {"buffer": 0, "byteOffset": 72, "byteLength": 48},
            {"buffer": 0, "byteOffset": 120, "byteLength": 8}, {"buffer": 0, "byteOffset": 128, "byteLength": 24},
            {"buffer": 0, "byteOffset": 152, "byteLength": 32}],
        "accessors": [{"bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3"},
            {"bufferView": 1, "componentType": 5126, "count": 3, "type": "VEC2"},
            {"bufferView": 2, "componentType": 5121, "count": 3, "type": "VEC4"},
            {"bufferView": 3, "componentType": 5126, "count": 3, "type": "VEC4"},
            {"bufferView": 4, "componentType": 5126, "count": 2, "type": "SCALAR"},
            {"bufferView": 5, "componentType": 5126, "count": 2, "type": "VEC3"},
            {"bufferView": 6, "componentType": 5126, "count": 2, "type": "VEC4"}]})";
}

class ModelTest : public AssetTest {
  protected:
    void WriteSample() {
        Write("People/Guard.gltf", Sample());
        const auto png = EncodePng(Picture(4, 4));
        Write("Skin.png", {reinterpret_cast<const char*>(png.data()), png.size()});
    }
};

}  // namespace

TEST_F(ModelTest, IsMirroredIntoOurSpace) {
    WriteSample();
    const auto model = Assets::Load<Model>("People/Guard");
    ASSERT_TRUE(model);
    EXPECT_EQ(model->FindNode("Hip")->position, Vector3(-2, 1, 0));
    const auto& body = *model->FindNode("Body");
    EXPECT_EQ(body.mesh->Vertices()[0], Vector3(-1, 0, 0));
    EXPECT_EQ(body.mesh->Triangles(), (std::vector<uint32_t>{0, 2, 1})) << "front and back were swapped";
    EXPECT_EQ(body.mesh->Uvs()[0], Vector2(0, 0.75f)) << "the UVs are not measured from the bottom";
    EXPECT_EQ(body.materials[0]->MainTexture(), Assets::Load<Texture>("Skin"));

    ASSERT_EQ(model->Clips().size(), 1u);
    const auto& tracks = model->FindClip("Nod")->tracks;
    EXPECT_EQ(model->FindClip("Nod")->length, 0.5f);
    EXPECT_EQ(tracks[0].values[1], Vector4(-4, 5, 6, 0));
    EXPECT_EQ(tracks[1].values[1], Vector4(0, -0.6f, -0.0f, 0.8f));
    EXPECT_TRUE(tracks[1].isStepped);
}

TEST_F(ModelTest, WeightsOfEachVertexAddUp) {
    WriteSample();
    const auto mesh = Assets::Load<Mesh>("People/Guard");
    for (const auto& weight : mesh->BoneWeights()) EXPECT_EQ(weight.weights[0] + weight.weights[1], 255);
    EXPECT_EQ(mesh->BoneNames(), (std::vector<std::string>{"Hip", "Head"}));
}

TEST_F(ModelTest, BecomesATemplateWhoseCopiesHaveTheirOwnBones) {
    WriteSample();
    const auto source = Assets::Load<SceneObject>("People/Guard");
    ASSERT_FALSE(source.IsEmpty());
    const auto copy = Copy(source);
    const auto renderer = copy->FindInDescendants<SkinnedMeshRenderer>();
    ASSERT_TRUE(renderer);
    ASSERT_EQ(renderer->Bones().size(), 2u);
    EXPECT_TRUE(renderer->Bones()[1]->IsChildOf(copy->GetTransform()));
    EXPECT_EQ(renderer->Bones()[1]->Name(), "Head");

    renderer->Bones()[1]->SetPosition({0, 50, 0});
    EXPECT_GT(renderer->GetBounds().Max().y, 50) << "the bounds did not follow the pose";
}

TEST_F(ModelTest, NodesAndMeshesCanBeLoadedByTheirPath) {
    WriteSample();
    const auto body = Assets::Load<Mesh>("People/Guard/Body");
    ASSERT_TRUE(body);
    EXPECT_EQ(body, Assets::Load<Model>("People/Guard")->FindNode("Body")->mesh) << "the mesh is not shared";
    EXPECT_EQ(body->Path(), "People/Guard/Body");
    EXPECT_FALSE(Assets::Load<Mesh>("People/Guard/Hip")) << "a node without a mesh was loaded as one";
    EXPECT_FALSE(Assets::Load<Mesh>("People/Body")) << "a node was found without its file's name";

    const auto hip = Assets::Load<SceneObject>("People/Guard/Hip");
    ASSERT_FALSE(hip.IsEmpty());
    EXPECT_EQ(hip->Name(), "Hip");
    EXPECT_EQ(hip->GetTransform()->LocalPosition(), Vector3(-2, 1, 0));
    ASSERT_EQ(hip->GetTransform()->ChildCount(), 1);
    EXPECT_EQ(Assets::Load<SceneObject>("People/Guard/Hip/Head")->GetTransform()->ChildCount(), 0);
    EXPECT_TRUE(Assets::Load<SceneObject>("People/Guard/Foot").IsEmpty());
    EXPECT_TRUE(Assets::Load<SceneObject>("People/Guard/Head").IsEmpty())
        << "a node was found without its parent's name";
}

TEST_F(ModelTest, ASingleMeshCanBeLoadedInTheBackground) {
    WriteSample();
    const auto request = Assets::LoadAsync<Mesh>("People/Guard/Body");
    const auto missing = Assets::LoadAsync<Mesh>("People/Guard/Foot");
    ASSERT_TRUE(RunUntil([&] { return request->isDone && missing->isDone; }));
    EXPECT_TRUE(request->asset);
    EXPECT_FALSE(missing->asset);
}

TEST_F(ModelTest, DamagedFilesThrow) {
    Write("Bone.gltf", Sample(7));
    Write("Empty.glb", "glTF");
    EXPECT_THROW(Assets::Load<Model>("Bone"), ResourceNotFoundError);
    EXPECT_THROW(Assets::Load<Model>("Empty"), ResourceNotFoundError);
    EXPECT_FALSE(Assets::Load<Model>("None"));
}
