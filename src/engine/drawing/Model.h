#pragma once

#include <string>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace Engine {

/// The content of a glTF file: a tree of named nodes with their meshes, skins and animations, converted to
/// our space. glTF models face +z in a right-handed space; x is mirrored, so that they face +z in ours.
class Model : public Asset {
    REFLECTED(Model, Asset)

  public:
    struct Node {
        std::string name;
        int parent = -1;  // parents come before their children; -1 at the top
        Vector3 position;
        Quaternion rotation;
        Vector3 scale{1, 1, 1};
        AssetRef<Mesh> mesh;                        // null for bones and groups
        std::vector<AssetRef<Material>> materials;  // one for each part of the mesh
    };

    /// Animates one property of a named node.
    struct Track {
        enum class Property { Position, Rotation, Scale };
        std::string node;
        Property property;
        bool isStepped = false;       // holds each value until the next one instead of blending
        std::vector<float> times;     // in seconds, ascending
        std::vector<Vector4> values;  // rotations as quaternions; others leave w at 0
    };
    struct Clip {
        std::string name;
        float length = 0;
        std::vector<Track> tracks;
    };

    const std::vector<Node>& Nodes() const { return _nodes; }
    const std::vector<Clip>& Clips() const { return _clips; }
    /// Returns null if there is no such node.
    const Node* FindNode(std::string_view name) const;
    /// Finds a node by its path from a top node, such as "Lod0/Magazine1": names may repeat in other
    /// branches.
    const Node* FindNodeAt(std::string_view path) const;
    const Clip* FindClip(std::string_view name) const;

    /// Reads a .glb or .gltf file, on any thread. Throws ResourceNotFoundError with the reason if that fails.
    /// Pictures inside the file belong to the model. Pictures next to the file are shared assets, which the
    /// materials get when the model is loaded as an asset.
    static std::shared_ptr<Model> Read(const std::string& file);

  protected:
    void WhenLoaded() override;

  private:
    friend class ModelReader;
    struct Picture {
        AssetRef<Material> material;
        std::string path;  // relative to the model's folder
    };
    std::vector<Picture> _pictures;
    std::vector<Node> _nodes;
    std::vector<Clip> _clips;
};

}  // namespace Engine
