#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/drawing/GraphicsDevice.h"
#include "engine/math/Bounds.h"
#include "engine/scene/Asset.h"

namespace Engine {

/// A surface of triangles. Their vertices run clockwise as seen from the front.
///
/// The content can be changed at any time; the graphics card gets its copy when the mesh is next drawn. A
/// list with one value per vertex must be as long as the list of vertices, or empty.
class Mesh : public Asset {
    REFLECTED(Mesh, Asset)

  public:
    using Colour = std::array<uint8_t, 4>;
    /// The bones that move a vertex, with their weights, which add up to 255. Two bones are enough for
    /// soldiers; more would only cost time, because each vertex reads the poses of all its bones.
    struct BoneWeight {
        std::array<uint8_t, 2> bones;
        std::array<uint8_t, 2> weights;
    };
    /// A range of the list of triangles that has its own material.
    struct Part {
        uint32_t first = 0, count = 0;
    };

    // --- Content ---

    const std::vector<Vector3>& Vertices() const { return _vertices; }
    const std::vector<Vector3>& Normals() const { return _normals; }
    const std::vector<Vector2>& Uvs() const { return _uvs; }
    const std::vector<Colour>& Colours() const { return _colours; }
    const std::vector<BoneWeight>& BoneWeights() const { return _boneWeights; }
    /// Three vertex indices for each triangle.
    const std::vector<uint32_t>& Triangles() const { return _triangles; }
    /// One for each material. Unless set, a single part contains all triangles.
    const std::vector<Part>& Parts() const { return _parts; }

    void SetVertices(std::vector<Vector3> vertices);
    void SetNormals(std::vector<Vector3> normals);
    void SetUvs(std::vector<Vector2> uvs);
    void SetColours(std::vector<Colour> colours);
    void SetBoneWeights(std::vector<BoneWeight> weights);
    /// Throws IndexOutOfRangeError if an index refers to a missing vertex. Removes the division into parts.
    void SetTriangles(std::vector<uint32_t> triangles);
    void SetParts(std::vector<Part> parts);

    /// Triangles of one part that are close to each other.
    struct Cell {
        Part triangles;
        int part;
        Bounds bounds;
    };
    /// Sorts the triangles of a large mesh by position, so that a view that sees little of it draws little.
    /// `size` is the size of a cell in metres.
    void DivideIntoCells(float size);
    /// Empty unless the mesh is divided.
    const std::vector<Cell>& Cells() const { return _cells; }

    /// Computes the normals from the triangles, smooth where they share vertices. A mesh without normals is
    /// drawn with these.
    void RecalculateNormals();

    // --- Size ---

    /// Computed from the vertices unless set. Set one generous box for a mesh that changes often.
    const Bounds& GetBounds() const;
    void SetBounds(const Bounds& bounds);

    /// The average size in metres of the surface that a whole texture covers; 0 until it is measured.
    float TextureSize() const { return _textureSize; }
    void MeasureTexture();

    // --- Skin ---

    /// In the order of the bone indices.
    const std::vector<std::string>& BoneNames() const { return _boneNames; }
    /// For each bone, the matrix from the mesh's space to the bone's space in the bind pose.
    const std::vector<Matrix4>& BindPoses() const { return _bindPoses; }
    void SetBones(std::vector<std::string> names, std::vector<Matrix4> bindPoses);

    // --- Use ---

    std::shared_ptr<Mesh> Copy() const;
    /// Increases with each change of the content.
    unsigned Revision() const { return _revision; }
    /// Draws one part, or all of them, with the current program. Updates the graphics card's copy if it is
    /// outdated. Returns the number of triangles.
    int Draw(GraphicsDevice& device, int part = AllParts) const;
    int Draw(GraphicsDevice& device, const Part& triangles) const;
    static constexpr int AllParts = -1;

  private:
    std::vector<Vector3> NormalsOfTriangles() const;
    void CheckLength(size_t length, const char* what) const;
    bool HasShortIndices() const { return _vertices.size() <= 0x10000; }
    void Upload(GraphicsDevice& device) const;

    std::vector<Vector3> _vertices, _normals;
    std::vector<Vector2> _uvs;
    std::vector<Colour> _colours;
    std::vector<BoneWeight> _boneWeights;
    std::vector<uint32_t> _triangles;
    std::vector<Part> _parts;
    std::vector<Cell> _cells;
    std::vector<std::string> _boneNames;
    std::vector<Matrix4> _bindPoses;
    unsigned _revision = 1;

    mutable Bounds _bounds;
    mutable bool _areBoundsKnown = false, _areBoundsSet = false;
    float _textureSize = 0;

    mutable GpuHandle _vertexArray, _vertexBuffer, _indexBuffer;
    mutable unsigned _copiedRevision = 0;
};

}  // namespace Engine
