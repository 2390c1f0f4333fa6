#include "engine/drawing/Painter.h"

#include <epoxy/gl.h>

#include <cstddef>
#include <utility>

#include "engine/drawing/PaintAtlas.h"

namespace Engine {

namespace {

constexpr const char* VertexShader = R"(
layout(location = 0) in vec2 position;  // pixels
layout(location = 1) in vec2 uv;
layout(location = 2) in vec4 colour;
uniform vec2 scale;
out vec2 pixelUv;
out vec4 pixelColour;
void main() {
    gl_Position = vec4(position * scale - 1.0, 0.0, 1.0);
    pixelUv = uv;
    pixelColour = colour;
})";

constexpr const char* FragmentShader = R"(
uniform sampler2D picture;
uniform float straight;  // 1 if the texture's colours are not multiplied by their alpha yet
in vec2 pixelUv;
in vec4 pixelColour;
out vec4 result;
void main() {
    vec4 texel = texture(picture, pixelUv);
    texel.rgb *= mix(1.0, texel.a, straight);
    result = texel * pixelColour;
})";

}  // namespace

Painter::Painter(GraphicsDevice& device)
    : _device(device),
      _program(VertexShader, FragmentShader),
      _scaleUniform(_program.Uniform("scale")),
      _straightUniform(_program.Uniform("straight")),
      _vertexArray(GpuHandle::Kind::VertexArray),
      _vertexBuffer(GpuHandle::Kind::Buffer),
      _indexBuffer(GpuHandle::Kind::Buffer) {
    using Vertex = PaintList::Vertex;
    _device.BindVertexArray(_vertexArray.Id());
    glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indexBuffer.Id());
    const auto attribute = [](GLuint index, GLint size, GLenum type, bool normalized, size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, normalized, sizeof(Vertex), reinterpret_cast<void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, false, offsetof(Vertex, x));
    attribute(1, 2, GL_FLOAT, false, offsetof(Vertex, u));
    attribute(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, colour));
}

void Painter::Begin(const RenderTarget& target, bool isExclusive) {
    _target = &target;
    _wasExclusive = std::exchange(_isExclusive, isExclusive);
    std::swap(_vertices, _lastVertices);
    _vertices.clear();
    _runs.clear();
}

void Painter::Draw(const PaintList& list, float alpha) {
    if (alpha <= 0 || list.IsEmpty()) return;
    const size_t first = _vertices.size();
    _vertices.insert(_vertices.end(), list.Vertices().begin(), list.Vertices().end());
    if (alpha < 1) {
        const auto factor = static_cast<unsigned>(alpha * 256);
        for (size_t i = first; i < _vertices.size(); i++) {
            for (uint8_t& part : _vertices[i].colour) part = static_cast<uint8_t>(part * factor >> 8);
        }
    }
    for (const PaintList::Run& run : list.Runs()) {
        if (_runs.empty() || _runs.back().texture != run.texture) {
            _runs.push_back(run);
        } else {
            _runs.back().vertexCount += run.vertexCount;
        }
    }
}

bool Painter::IsSameAsLastFrame() {
    std::vector<Look> looks;
    bool areStill = !_detail.IsBusy();
    for (const PaintList::Run& run : _runs) {
        const Texture& texture = *run.texture;
        areStill = areStill && !texture.Target();  // a camera may draw into it at any time
        looks.push_back(
            {texture.Identity(), texture.Revision(), size_t(texture.MissingMips()), run.vertexCount});
    }
    const bool areSame = looks == _lastLooks;
    _lastLooks = std::move(looks);
    return _wasExclusive && areStill && areSame && _vertices == _lastVertices;
}

void Painter::End() {
    _drawCalls = 0;
    if (_isExclusive) {
        if (IsSameAsLastFrame() && _device.KeepFrame()) return _runs.clear();
        _device.SetTarget(*_target);
        _device.ClearColour(0, 0, 0, 1);
    }
    if (!_vertices.empty()) {
        _device.SetTarget(*_target);
        _device.SetDepth(DepthMode::Off);
        _device.SetCull(CullMode::None);
        _device.SetColourWrite(true);
        _device.SetBlend(BlendMode::Premultiplied);
        _device.BindVertexArray(_vertexArray.Id());
        glBindBuffer(GL_ARRAY_BUFFER, _vertexBuffer.Id());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_vertices.size() * sizeof(_vertices[0])),
                     _vertices.data(), GL_STREAM_DRAW);
        IndexQuads(_vertices.size() / 4);

        _device.Use(_program);
        glUniform2f(_scaleUniform, 2.0f / static_cast<float>(_target->Width()),
                    2.0f / static_cast<float>(_target->Height()));
        size_t quad = 0;
        for (const PaintList::Run& run : _runs) {
            glUniform1f(_straightUniform, run.texture->IsPremultiplied() ? 0.0f : 1.0f);
            run.texture->Bind(_device, 0);
            _detail.MarkSeen(run.texture, 0);
            const size_t quads = run.vertexCount / 4;
            glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(quads * 6), GL_UNSIGNED_INT,
                           reinterpret_cast<void*>(quad * 6 * sizeof(uint32_t)));
            quad += quads;
            _drawCalls++;
        }
    }
    _target = nullptr;
    _runs.clear();
    _detail.Update(_device);
    PaintAtlas::Instance().ClearIfTooLarge();
}

void Painter::IndexQuads(size_t count) {
    if (count <= _indexedQuads) return;
    _indexedQuads = count * 2;
    std::vector<uint32_t> indices;
    indices.reserve(_indexedQuads * 6);
    for (uint32_t i = 0; i < _indexedQuads; i++) {
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i * 4 + corner);
    }
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)),
                 indices.data(), GL_STATIC_DRAW);
}

}  // namespace Engine
