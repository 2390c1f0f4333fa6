#pragma once

#include <string>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace Engine {

/// A glTF file as it is: a tree of named nodes with their meshes, skins and animations, turned into our
/// space. glTF's models face +z of a right-handed space, so x is mirrored and they face +z of ours.
class Model : public Asset {
    REFLECTED(Model, Asset)

  public:
    struct Node {
        std::string name;
        int parent = -1;  // parents stand before their children; -1 at the top
        Vector3 position;
        Quaternion rotation;
        Vector3 scale{1, 1, 1};
        AssetRef<Mesh> mesh;                        // none for bones and groups
        std::vector<AssetRef<Material>> materials;  // one for each part of the mesh
    };

    /// What a clip does to one property of the nodes with that name.
    struct Track {
        enum class Property { Position, Rotation, Scale };
        std::string node;
        Property property;
        bool isStepped = false;       // holds each value until the next; otherwise values blend
        std::vector<float> times;     // seconds, rising
        std::vector<Vector4> values;  // rotations as quaternions, the others leave w at 0
    };
    struct Clip {
        std::string name;
        float length = 0;
        std::vector<Track> tracks;
    };

    const std::vector<Node>& Nodes() const { return _nodes; }
    const std::vector<Clip>& Clips() const { return _clips; }
    /// Null when there is none.
    const Node* FindNode(std::string_view name) const;
    /// By the names from a top node down, "Lod0/Magazine1": names may repeat in other branches.
    const Node* FindNodeAt(std::string_view path) const;
    const Clip* FindClip(std::string_view name) const;

    /// Reads a .glb or .gltf file, on any thread. Raises resource-not-found with the reason when that fails.
    /// Pictures inside of the file belong to the model. Those beside it are shared assets, which the
    /// materials get when the model is loaded as one.
    static std::shared_ptr<Model> Read(const std::string& file);

  protected:
    void WhenLoaded() override;

  private:
    friend class ModelReader;
    struct Picture {
        AssetRef<Material> material;
        std::string path;  // from the model's folder
    };
    std::vector<Picture> _pictures;
    std::vector<Node> _nodes;
    std::vector<Clip> _clips;
};

}  // namespace Engine
