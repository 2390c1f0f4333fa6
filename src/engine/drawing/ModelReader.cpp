// Reads glTF files.

#include <tiny_gltf.h>

#include <algorithm>
#include <numeric>

#include "engine/drawing/Model.h"
#include "engine/runtime/Error.h"

namespace Engine {

namespace {

/// In metres, for dividing whole levels: smaller cells would cost more than they save.
constexpr float CellSize = 16;

Vector3 Mirrored(const Vector3& v) {
    return {-v.x, v.y, v.z};
}
Quaternion Mirrored(const Quaternion& q) {
    return {q.x, -q.y, -q.z, q.w};
}
Matrix4 Mirrored(Matrix4 matrix) {
    for (int i = 1; i < 4; i++) {
        matrix.At(0, i) = -matrix.At(0, i);
        matrix.At(i, 0) = -matrix.At(i, 0);
    }
    return matrix;
}

}  // namespace

/// Converts the parsed file and checks its indices and lengths: a damaged file must not crash the game.
class ModelReader {
  public:
    ModelReader(const tinygltf::Model& source, Model& model) : _source(source), _model(model) {}

    void Read() {
        for (const auto& material : _source.materials) _materials.push_back(ReadMaterial(material));
        const auto& scene = _source.scenes.at(std::max(0, _source.defaultScene));
        for (const int node : scene.nodes) ReadNode(node, -1, 0);
        for (const auto& animation : _source.animations) ReadClip(animation);
    }

  private:
    /// Returns the numbers of an accessor as floats, `width` for each element. Integers keep their value
    /// unless they represent fractions of 1.
    std::vector<float> Numbers(int index, int width) const {
        const auto& accessor = _source.accessors.at(index);
        const int components = tinygltf::GetNumComponentsInType(accessor.type);
        const int size = tinygltf::GetComponentSizeInBytes(accessor.componentType);
        std::vector<float> numbers(accessor.count * width, width == 4 && components == 3 ? 1.0f : 0.0f);
        if (accessor.bufferView < 0) return numbers;
        const auto& view = _source.bufferViews.at(accessor.bufferView);
        const auto& buffer = _source.buffers.at(view.buffer).data;
        const int stride = accessor.ByteStride(view);
        const size_t start = view.byteOffset + accessor.byteOffset;
        if (size <= 0 || stride <= 0 || accessor.count == 0 ||
            start + (accessor.count - 1) * stride + static_cast<size_t>(components * size) > buffer.size()) {
            throw ArgumentError("an accessor reaches beyond its buffer");
        }
        for (size_t i = 0; i < accessor.count; i++) {
            const uint8_t* element = buffer.data() + start + i * stride;
            for (int k = 0; k < std::min(width, components); k++) {
                numbers[i * width + k] =
                    Number(element + k * size, accessor.componentType, accessor.normalized);
            }
        }
        return numbers;
    }

    static float Number(const uint8_t* at, int type, bool isNormalized) {
        const auto read = [&]<class T>(T) {
            T value;
            std::copy_n(at, sizeof value, reinterpret_cast<uint8_t*>(&value));
            const auto number = static_cast<float>(value);
            if (!isNormalized || std::is_floating_point_v<T>) return number;
            return std::max(-1.0f, number / static_cast<float>(std::numeric_limits<T>::max()));
        };
        switch (type) {
            case TINYGLTF_COMPONENT_TYPE_FLOAT:
                return read(float());
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return read(int8_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
                return read(uint8_t());
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return read(int16_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
                return read(uint16_t());
            case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
                return read(uint32_t());
            default:
                throw ArgumentError("an accessor has an unknown type of numbers");
        }
    }

    std::vector<uint32_t> Indices(int index) const {
        const auto& accessor = _source.accessors.at(index);
        if (accessor.componentType != TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT) {
            const auto numbers = Numbers(index, 1);
            return {numbers.begin(), numbers.end()};
        }
        // Don't use Numbers here: its floats would round large indices.
        const auto& view = _source.bufferViews.at(accessor.bufferView);
        const auto& buffer = _source.buffers.at(view.buffer).data;
        const size_t start = view.byteOffset + accessor.byteOffset;
        if (start + accessor.count * 4 > buffer.size())
            throw ArgumentError("indices reach beyond their buffer");
        std::vector<uint32_t> indices(accessor.count);
        std::copy_n(buffer.data() + start, accessor.count * 4, reinterpret_cast<uint8_t*>(indices.data()));
        return indices;
    }

    void ReadTexture(int index, const AssetRef<Material>& material) {
        if (index < 0) return;
        const int source = _source.textures.at(index).source;
        const auto& image = _source.images.at(source);
        if (image.bufferView < 0) {
            _model._pictures.push_back({material, image.uri});
            return;
        }
        auto& texture = _textures[source];
        if (!texture) {
            const auto& view = _source.bufferViews.at(image.bufferView);
            const auto& buffer = _source.buffers.at(view.buffer).data;
            if (view.byteOffset + view.byteLength > buffer.size())
                throw ArgumentError("a picture is truncated");
            texture = MakeAsset<Texture>();
            if (!texture->Load({buffer.data() + view.byteOffset, view.byteLength})) {
                throw ArgumentError("the picture " + image.name + " is not a readable PNG or JPEG");
            }
            texture->SetRepeats(true);
        }
        material->SetMainTexture(texture);
    }

    AssetRef<Material> ReadMaterial(const tinygltf::Material& source) {
        const auto& surface = source.pbrMetallicRoughness;
        auto material = MakeAsset<Material>();
        ReadTexture(surface.baseColorTexture.index, material);
        material->SetName(source.name);
        const auto& c = surface.baseColorFactor;
        if (c.size() == 4) {
            material->SetColor({static_cast<float>(c[0]), static_cast<float>(c[1]), static_cast<float>(c[2]),
                                static_cast<float>(c[3])});
        }
        material->SetGloss(1 - static_cast<float>(surface.roughnessFactor));
        material->SetDoubleSided(source.doubleSided);
        if (source.alphaMode == "BLEND") material->SetBlending(Blending::Transparent);
        if (source.alphaMode == "MASK") material->SetBlending(Blending::Cutout);
        if (source.extensions.count("KHR_materials_unlit")) material->SetShading(Shading::Unlit);
        return material;
    }

    /// The combined primitives of a mesh. Several may have the same material, so triangles are grouped by
    /// material, and each group becomes one part.
    struct Surface {
        std::vector<Vector3> vertices, normals;
        std::vector<Vector2> uvs;
        std::vector<Mesh::Colour> colours;
        std::vector<Mesh::BoneWeight> weights;
        std::vector<std::pair<int, std::vector<uint32_t>>> triangles;
        bool hasNormals = true;

        std::vector<uint32_t>& TrianglesOf(int material) {
            for (auto& [known, indices] : triangles) {
                if (known == material) return indices;
            }
            return triangles.emplace_back(material, std::vector<uint32_t>()).second;
        }
    };

    void ReadPrimitive(const tinygltf::Primitive& source, const tinygltf::Skin* skin,
                       Surface& surface) const {
        const auto find = [&](const char* name) {
            const auto found = source.attributes.find(name);
            return found == source.attributes.end() ? -1 : found->second;
        };
        if ((source.mode != TINYGLTF_MODE_TRIANGLES && source.mode != -1) || find("POSITION") < 0) return;
        const auto first = static_cast<uint32_t>(surface.vertices.size());
        const auto positions = Numbers(find("POSITION"), 3);
        const size_t count = positions.size() / 3;
        const auto read = [&](const char* name, int width, float missing) {
            auto numbers = find(name) < 0 ? std::vector<float>() : Numbers(find(name), width);
            numbers.resize(count * width, missing);
            return numbers;
        };
        const auto n = read("NORMAL", 3, 0), uv = read("TEXCOORD_0", 2, 0), colour = read("COLOR_0", 4, 1);
        surface.hasNormals = surface.hasNormals && find("NORMAL") >= 0;
        for (size_t i = 0; i < count; i++) {
            const float *p = &positions[i * 3], *direction = &n[i * 3], *c = &colour[i * 4];
            surface.vertices.push_back(Mirrored(Vector3{p[0], p[1], p[2]}));
            surface.normals.push_back(Mirrored(Vector3{direction[0], direction[1], direction[2]}));
            surface.uvs.push_back({uv[i * 2], 1 - uv[i * 2 + 1]});  // glTF counts from the top
            surface.colours.push_back({ToByte(c[0]), ToByte(c[1]), ToByte(c[2]), ToByte(c[3])});
        }
        if (skin) {
            const auto joints = read("JOINTS_0", 4, 0), amounts = read("WEIGHTS_0", 4, 0);
            for (size_t i = 0; i < count; i++) {
                surface.weights.push_back(ReadWeights(&joints[i * 4], &amounts[i * 4], skin->joints.size()));
            }
        }
        std::vector<uint32_t> indices(count);
        std::iota(indices.begin(), indices.end(), 0u);
        if (source.indices >= 0) indices = Indices(source.indices);
        auto& triangles = surface.TrianglesOf(source.material);
        for (size_t i = 0; i + 2 < indices.size(); i += 3) {  // mirroring reverses their direction
            for (const size_t corner : {i, i + 2, i + 1}) triangles.push_back(first + indices[corner]);
        }
    }

    void ReadMesh(const tinygltf::Mesh& source, const tinygltf::Skin* skin, Model::Node& node) {
        Surface surface;
        for (const auto& primitive : source.primitives) ReadPrimitive(primitive, skin, surface);
        std::vector<uint32_t> triangles;
        std::vector<Mesh::Part> parts;
        for (const auto& [material, indices] : surface.triangles) {
            parts.push_back({static_cast<uint32_t>(triangles.size()), static_cast<uint32_t>(indices.size())});
            triangles.insert(triangles.end(), indices.begin(), indices.end());
            node.materials.push_back(material < 0 ? MakeAsset<Material>() : _materials.at(material));
        }
        const auto mesh = std::make_shared<Mesh>();
        mesh->SetName(node.name);
        mesh->SetVertices(std::move(surface.vertices));
        mesh->SetTriangles(std::move(triangles));
        mesh->SetParts(std::move(parts));
        mesh->SetUvs(std::move(surface.uvs));
        mesh->SetColours(std::move(surface.colours));
        mesh->SetBoneWeights(std::move(surface.weights));
        if (surface.hasNormals) {
            mesh->SetNormals(std::move(surface.normals));
        } else {
            mesh->RecalculateNormals();
        }
        if (skin) ReadSkin(*skin, *mesh);
        const Vector3 size = mesh->GetBounds().Size();
        if (!skin && std::max(size.x, size.z) > CellSize * 2) mesh->DivideIntoCells(CellSize);
        mesh->MeasureTexture();
        node.mesh = mesh;
    }

    static Mesh::BoneWeight ReadWeights(const float* joints, const float* amounts, size_t jointCount) {
        int first = 0, second = 1;  // the two largest weights
        for (int i = 0; i < 4; i++) {
            if (joints[i] < 0 || joints[i] >= static_cast<float>(jointCount)) {
                throw ArgumentError("a vertex refers to a missing bone");
            }
            if (amounts[i] > amounts[first]) {
                second = std::exchange(first, i);
            } else if (i != first && amounts[i] > amounts[second]) {
                second = i;
            }
        }
        const float total = amounts[first] + amounts[second];
        const uint8_t part = total > 0 ? ToByte(amounts[first] / total) : 255;
        return {{static_cast<uint8_t>(joints[first]), static_cast<uint8_t>(joints[second])},
                {part, static_cast<uint8_t>(255 - part)}};
    }

    void ReadSkin(const tinygltf::Skin& skin, Mesh& mesh) const {
        std::vector<std::string> names;
        for (const int joint : skin.joints) names.push_back(_source.nodes.at(joint).name);
        std::vector<Matrix4> poses(names.size());
        if (skin.inverseBindMatrices >= 0) {
            const auto numbers = Numbers(skin.inverseBindMatrices, 16);
            if (numbers.size() < poses.size() * 16) throw ArgumentError("a skin lacks bind poses");
            for (size_t i = 0; i < poses.size(); i++) {
                std::copy_n(&numbers[i * 16], 16, poses[i].m.begin());
                poses[i] = Mirrored(poses[i]);
            }
        }
        mesh.SetBones(std::move(names), std::move(poses));
    }

    void ReadNode(int index, int parent, int depth) {
        if (depth > 100) throw ArgumentError("the nodes are nested too deeply");
        const auto& source = _source.nodes.at(index);
        Model::Node node;
        node.name = source.name;
        node.parent = parent;
        const auto at = [](const std::vector<double>& from, int i) { return static_cast<float>(from.at(i)); };
        if (source.matrix.size() == 16) {
            Matrix4 matrix;
            for (int i = 0; i < 16; i++) matrix.m[i] = at(source.matrix, i);
            matrix = Mirrored(matrix);
            const auto axis = [&](int i) {
                return Vector3{matrix.At(0, i), matrix.At(1, i), matrix.At(2, i)};
            };
            node.position = axis(3);
            node.scale = {axis(0).Length(), axis(1).Length(), axis(2).Length()};
            node.rotation = Quaternion::LookRotation(axis(2), axis(1));
        }
        if (!source.translation.empty()) {
            const auto& t = source.translation;
            node.position = Mirrored(Vector3{at(t, 0), at(t, 1), at(t, 2)});
        }
        if (!source.rotation.empty()) {
            const auto& r = source.rotation;
            node.rotation = Mirrored(Quaternion{at(r, 0), at(r, 1), at(r, 2), at(r, 3)});
        }
        if (!source.scale.empty())
            node.scale = {at(source.scale, 0), at(source.scale, 1), at(source.scale, 2)};
        if (source.mesh >= 0) {
            const auto* skin = source.skin >= 0 ? &_source.skins.at(source.skin) : nullptr;
            ReadMesh(_source.meshes.at(source.mesh), skin, node);
        }
        _model._nodes.push_back(std::move(node));
        const int own = static_cast<int>(_model._nodes.size()) - 1;
        for (const int child : source.children) ReadNode(child, own, depth + 1);
    }

    void ReadClip(const tinygltf::Animation& source) {
        Model::Clip clip;
        clip.name = source.name;
        for (const auto& channel : source.channels) {
            Model::Track track;
            if (channel.target_path == "translation") {
                track.property = Model::Track::Property::Position;
            } else if (channel.target_path == "rotation") {
                track.property = Model::Track::Property::Rotation;
            } else if (channel.target_path == "scale") {
                track.property = Model::Track::Property::Scale;
            } else {
                continue;
            }
            const auto& sampler = source.samplers.at(channel.sampler);
            track.node = _source.nodes.at(channel.target_node).name;
            track.isStepped = sampler.interpolation == "STEP";
            track.times = Numbers(sampler.input, 1);
            const bool isRotation = track.property == Model::Track::Property::Rotation;
            const int width = isRotation ? 4 : 3;
            const auto numbers = Numbers(sampler.output, width);
            // Skip the tangents that splines have before and after each value: the keys are dense enough
            // without them.
            const size_t group = sampler.interpolation == "CUBICSPLINE" ? 3 : 1;
            if (numbers.size() < track.times.size() * width * group)
                throw ArgumentError("a track lacks values");
            for (size_t i = 0; i < track.times.size(); i++) {
                const float* v = &numbers[(i * group + group / 2) * width];
                track.values.push_back(isRotation ? Vector4{v[0], -v[1], -v[2], v[3]}
                                                  : Vector4{v[0], v[1], v[2], 0});
                if (track.property == Model::Track::Property::Position) track.values.back().x = -v[0];
            }
            if (!track.times.empty()) clip.length = std::max(clip.length, track.times.back());
            clip.tracks.push_back(std::move(track));
        }
        _model._clips.push_back(std::move(clip));
    }

    const tinygltf::Model& _source;
    Model& _model;
    std::vector<AssetRef<Material>> _materials;
    std::map<int, AssetRef<Texture>> _textures;
};

std::shared_ptr<Model> Model::Read(const std::string& file) {
    tinygltf::TinyGLTF parser;
    // Skip decoding here: pictures in models are decoded by the same code as all others.
    parser.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int,
                             const unsigned char*, int, void*) { return true; },
                          nullptr);
    tinygltf::Model source;
    std::string error, warning;
    const bool isRead = file.ends_with(".gltf") ? parser.LoadASCIIFromFile(&source, &error, &warning, file)
                                                : parser.LoadBinaryFromFile(&source, &error, &warning, file);
    if (!isRead) throw ResourceNotFoundError("the model " + file + " cannot be read: " + error);
    auto model = std::make_shared<Model>();
    try {
        ModelReader(source, *model).Read();
    } catch (const std::out_of_range&) {
        throw ResourceNotFoundError("the model " + file + " refers to something that it does not contain");
    } catch (const Error& e) {
        throw ResourceNotFoundError("the model " + file + " is damaged: " + e.Message());
    }
    return model;
}

}  // namespace Engine
