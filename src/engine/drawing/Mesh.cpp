#include "engine/drawing/Mesh.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <map>

#include "engine/drawing/VertexSlots.h"
#include "engine/runtime/Error.h"

namespace Engine {

namespace {

/// The graphics card's format. After the last vertex, the buffer holds the bone weights of a skinned mesh.
struct Vertex {
    Vector3 position;
    std::array<int8_t, 4> normal;
    Vector2 uv;
    Mesh::Colour colour;
};

std::array<int8_t, 4> Pack(const Vector3& normal) {
    const auto pack = [](float value) {
        return static_cast<int8_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 127));
    };
    return {pack(normal.x), pack(normal.y), pack(normal.z), 0};
}

/// Renumbers the vertices in the order in which triangles use them, so that what is drawn together is
/// adjacent in memory. Returns the old index of each vertex.
std::vector<uint32_t> SortByUse(std::vector<uint32_t>& triangles, size_t vertexCount) {
    std::vector<uint32_t> order, places(vertexCount, ~0u);
    order.reserve(vertexCount);
    for (uint32_t& index : triangles) {
        uint32_t& place = places[index];
        if (place == ~0u) {
            place = static_cast<uint32_t>(order.size());
            order.push_back(index);
        }
        index = place;
    }
    return order;
}

/// Describes the layout of the bound buffer to the bound vertex array.
void DescribeVertices(size_t count, bool hasBones) {
    const auto attribute = [](int slot, GLint size, GLenum type, bool isNormalized, size_t stride,
                              size_t offset) {
        glEnableVertexAttribArray(slot);
        glVertexAttribPointer(slot, size, type, isNormalized, static_cast<GLsizei>(stride),
                              reinterpret_cast<void*>(offset));
    };
    attribute(VertexSlots::Position, 3, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, position));
    attribute(VertexSlots::Normal, 4, GL_BYTE, true, sizeof(Vertex), offsetof(Vertex, normal));
    attribute(VertexSlots::Uv, 2, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, uv));
    attribute(VertexSlots::Colour, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), offsetof(Vertex, colour));
    if (hasBones) {
        using BoneWeight = Mesh::BoneWeight;
        const size_t skin = count * sizeof(Vertex);
        attribute(VertexSlots::Weights, 2, GL_UNSIGNED_BYTE, true, sizeof(BoneWeight),
                  skin + offsetof(BoneWeight, weights));
        glEnableVertexAttribArray(VertexSlots::Bones);
        glVertexAttribIPointer(VertexSlots::Bones, 2, GL_UNSIGNED_BYTE, sizeof(BoneWeight),
                               reinterpret_cast<void*>(skin + offsetof(BoneWeight, bones)));
    } else {
        glDisableVertexAttribArray(VertexSlots::Weights);
        glDisableVertexAttribArray(VertexSlots::Bones);
    }
}

}  // namespace

FIELDS(Mesh)

// Content

void Mesh::CheckLength(size_t length, const char* what) const {
    if (length != 0 && length != _vertices.size()) {
        throw ArgumentError("a mesh with " + std::to_string(_vertices.size()) + " vertices does not take " +
                            std::to_string(length) + " " + what);
    }
}

void Mesh::SetVertices(std::vector<Vector3> vertices) {
    const size_t length = vertices.size();
    _vertices = std::move(vertices);
    if (_normals.size() != length) _normals.clear();
    if (_uvs.size() != length) _uvs.clear();
    if (_colours.size() != length) _colours.clear();
    if (_boneWeights.size() != length) _boneWeights.clear();
    const auto isGone = [&](uint32_t index) { return index >= length; };
    if (std::any_of(_triangles.begin(), _triangles.end(), isGone)) {
        _triangles.clear();
        _parts.clear();
    }
    _cells.clear();
    _areBoundsKnown = _areBoundsSet;
    _revision++;
}

void Mesh::SetNormals(std::vector<Vector3> normals) {
    CheckLength(normals.size(), "normals");
    _normals = std::move(normals);
    _revision++;
}

void Mesh::SetUvs(std::vector<Vector2> uvs) {
    CheckLength(uvs.size(), "texture coordinates");
    _uvs = std::move(uvs);
    _revision++;
}

void Mesh::SetColours(std::vector<Colour> colours) {
    CheckLength(colours.size(), "colours");
    _colours = std::move(colours);
    _revision++;
}

void Mesh::SetBoneWeights(std::vector<BoneWeight> weights) {
    CheckLength(weights.size(), "bone weights");
    _boneWeights = std::move(weights);
    _revision++;
}

void Mesh::SetTriangles(std::vector<uint32_t> triangles) {
    if (triangles.size() % 3 != 0) throw ArgumentError("triangles have three indices each");
    for (const uint32_t index : triangles) {
        if (index >= _vertices.size()) {
            throw IndexOutOfRangeError("a triangle refers to vertex " + std::to_string(index) + " of " +
                                       std::to_string(_vertices.size()));
        }
    }
    _triangles = std::move(triangles);
    _parts = {{0, static_cast<uint32_t>(_triangles.size())}};
    _cells.clear();
    _revision++;
}

void Mesh::SetParts(std::vector<Part> parts) {
    for (const Part& part : parts) {
        if (part.first > _triangles.size() || part.count > _triangles.size() - part.first) {
            throw IndexOutOfRangeError("a part of a mesh reaches beyond its triangles");
        }
    }
    _parts = std::move(parts);
    _cells.clear();
    _revision++;
}

void Mesh::DivideIntoCells(float size) {
    std::vector<uint32_t> ordered;
    ordered.reserve(_triangles.size());
    _cells.clear();
    for (size_t part = 0; part < _parts.size(); part++) {
        std::map<std::array<int, 3>, std::vector<uint32_t>> byPlace;
        for (uint32_t i = _parts[part].first; i < _parts[part].first + _parts[part].count; i += 3) {
            const Vector3 middle =
                (_vertices[_triangles[i]] + _vertices[_triangles[i + 1]] + _vertices[_triangles[i + 2]]) /
                (3 * size);
            auto& cell = byPlace[{ToInt32(std::floor(middle.x)), ToInt32(std::floor(middle.y)),
                                  ToInt32(std::floor(middle.z))}];
            cell.insert(cell.end(), &_triangles[i], &_triangles[i] + 3);
        }
        _parts[part].first = static_cast<uint32_t>(ordered.size());
        for (const auto& [place, triangles] : byPlace) {
            Bounds bounds{_vertices[triangles[0]], {}};
            for (const uint32_t index : triangles) bounds = bounds.Including(_vertices[index]);
            const auto first = static_cast<uint32_t>(ordered.size()),
                       count = static_cast<uint32_t>(triangles.size());
            _cells.push_back({{first, count}, static_cast<int>(part), bounds});
            ordered.insert(ordered.end(), triangles.begin(), triangles.end());
        }
    }
    _triangles = std::move(ordered);
    _revision++;
}

void Mesh::SetBones(std::vector<std::string> names, std::vector<Matrix4> bindPoses) {
    if (names.size() != bindPoses.size()) throw ArgumentError("each bone needs a name and a bind pose");
    _boneNames = std::move(names);
    _bindPoses = std::move(bindPoses);
}

std::vector<Vector3> Mesh::NormalsOfTriangles() const {
    std::vector<Vector3> normals(_vertices.size());
    for (size_t i = 0; i + 2 < _triangles.size(); i += 3) {
        const uint32_t a = _triangles[i], b = _triangles[i + 1], c = _triangles[i + 2];
        const Vector3 normal = Vector3::Cross(_vertices[b] - _vertices[a], _vertices[c] - _vertices[a]);
        for (const uint32_t index : {a, b, c}) normals[index] += normal;
    }
    for (Vector3& normal : normals) {
        const float length = normal.Length();
        normal = length > 0 ? normal / length : Vector3::Up;
    }
    return normals;
}

void Mesh::RecalculateNormals() {
    _normals = NormalsOfTriangles();
    _revision++;
}

// Size

const Bounds& Mesh::GetBounds() const {
    if (!_areBoundsKnown) {
        _areBoundsKnown = true;
        _bounds = {};
        if (!_vertices.empty()) {
            Vector3 low = _vertices[0], high = low;
            for (const Vector3& v : _vertices) {
                low = {std::min(low.x, v.x), std::min(low.y, v.y), std::min(low.z, v.z)};
                high = {std::max(high.x, v.x), std::max(high.y, v.y), std::max(high.z, v.z)};
            }
            _bounds = Bounds::FromCorners(low, high);
        }
    }
    return _bounds;
}

void Mesh::SetBounds(const Bounds& bounds) {
    _bounds = bounds;
    _areBoundsKnown = _areBoundsSet = true;
}

void Mesh::MeasureTexture() {
    float surface = 0, texture = 0;  // twice their areas
    for (size_t i = 0; i + 2 < _triangles.size() && !_uvs.empty(); i += 3) {
        const uint32_t a = _triangles[i], b = _triangles[i + 1], c = _triangles[i + 2];
        surface += Vector3::Cross(_vertices[b] - _vertices[a], _vertices[c] - _vertices[a]).Length();
        const Vector2 u = _uvs[b] - _uvs[a], v = _uvs[c] - _uvs[a];
        texture += std::abs(u.x * v.y - u.y * v.x);
    }
    _textureSize = texture > 0 ? std::sqrt(surface / texture) : 0;
}

// Use

std::shared_ptr<Mesh> Mesh::Copy() const {
    auto copy = std::make_shared<Mesh>();
    copy->SetName(Name());
    copy->_vertices = _vertices;
    copy->_normals = _normals;
    copy->_uvs = _uvs;
    copy->_colours = _colours;
    copy->_boneWeights = _boneWeights;
    copy->_triangles = _triangles;
    copy->_parts = _parts;
    copy->_cells = _cells;
    copy->_boneNames = _boneNames;
    copy->_bindPoses = _bindPoses;
    copy->_bounds = _bounds;
    copy->_areBoundsKnown = _areBoundsKnown;
    copy->_areBoundsSet = _areBoundsSet;
    copy->_textureSize = _textureSize;
    return copy;
}

int Mesh::Draw(GraphicsDevice& device, int part) const {
    if (part == AllParts) return Draw(device, Part{0, static_cast<uint32_t>(_triangles.size())});
    return static_cast<size_t>(part) < _parts.size() ? Draw(device, _parts[part]) : 0;
}

int Mesh::Draw(GraphicsDevice& device, const Part& range) const {
    if (range.count == 0) return 0;
    if (_vertexArray && _copiedRevision == _revision) {
        device.BindVertexArray(_vertexArray.Id());
    } else {
        Upload(device);
    }
    const bool isShort = HasShortIndices();
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(range.count),
                   isShort ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                   reinterpret_cast<void*>(static_cast<size_t>(range.first) * (isShort ? 2 : 4)));
    return static_cast<int>(range.count / 3);
}

void Mesh::Upload(GraphicsDevice& device) const {
    std::vector<uint32_t> indices = _triangles;
    const std::vector<uint32_t> order = SortByUse(indices, _vertices.size());
    const std::vector<Vector3> normals = _normals.empty() ? NormalsOfTriangles() : _normals;
    std::vector<Vertex> vertices(order.size());
    std::vector<BoneWeight> boneWeights(_boneWeights.empty() ? 0 : order.size());
    for (size_t at = 0; at < vertices.size(); at++) {
        const uint32_t i = order[at];
        Vertex& vertex = vertices[at];
        vertex.position = _vertices[i];
        vertex.normal = Pack(normals[i]);
        if (!_uvs.empty()) vertex.uv = _uvs[i];
        vertex.colour = _colours.empty() ? Colour{255, 255, 255, 255} : _colours[i];
        if (!_boneWeights.empty()) boneWeights[at] = _boneWeights[i];
    }

    _copiedRevision = _revision;
    const bool isNew = !_vertexArray;
    if (isNew) {
        _vertexArray = GpuHandle(GpuHandle::Kind::VertexArray);
        _vertexBuffer = GpuHandle(GpuHandle::Kind::Buffer);
        _indexBuffer = GpuHandle(GpuHandle::Kind::Buffer);
    }
    device.BindVertexArray(_vertexArray.Id());
    const auto size = static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex));
    const auto skinSize = static_cast<GLsizeiptr>(boneWeights.size() * sizeof(BoneWeight));
    const GLenum usage = isNew ? GL_STATIC_DRAW : GL_DYNAMIC_DRAW;
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    glBufferData(GL_ARRAY_BUFFER, size + skinSize, nullptr, usage);
    glBufferSubData(GL_ARRAY_BUFFER, 0, size, vertices.data());
    if (skinSize > 0) glBufferSubData(GL_ARRAY_BUFFER, size, skinSize, boneWeights.data());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer.Id());
    if (HasShortIndices()) {
        const std::vector<uint16_t> shortIndices(indices.begin(), indices.end());
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2),
                     shortIndices.data(), usage);
    } else {
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 4), indices.data(),
                     usage);
    }
    DescribeVertices(vertices.size(), !boneWeights.empty());
}

}  // namespace Engine
