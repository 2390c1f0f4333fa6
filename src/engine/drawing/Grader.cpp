#include "engine/drawing/Grader.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cmath>

#include "engine/drawing/SceneShaders.h"

namespace Engine {

namespace {

enum Unit : int { PictureUnit, CubeUnit };

/// Returns null if the texture is not a table: colours then don't change.
const Texture* AsTable(const Texture* texture) {
    const bool isTable = texture && !texture->Target() && texture->Height() > 1 &&
                         texture->Width() == texture->Height() * texture->Height();
    return isTable ? texture : nullptr;
}

/// Interpolates between the colours of a table. Without a table, returns the colour itself.
Vector3 Look(const Texture* table, const Vector3& colour) {
    if (!table) return colour;
    const Picture& picture = table->GetPicture();
    const int size = picture.height, last = size - 1;
    const Vector3 at = colour * static_cast<float>(last);
    const int r = std::min(ToInt32(at.x), last - 1), g = std::min(ToInt32(at.y), last - 1),
              b = std::min(ToInt32(at.z), last - 1);
    Vector3 sum;
    for (int corner = 0; corner < 8; corner++) {
        const int x = r + (corner & 1), y = g + (corner >> 1 & 1), z = b + (corner >> 2);
        const float weight = (1 - std::abs(at.x - float(x))) * (1 - std::abs(at.y - float(y))) *
                             (1 - std::abs(at.z - float(z)));
        const uint8_t* pixel = picture.At(z * size + x, y);
        sum += Vector3{float(pixel[0]), float(pixel[1]), float(pixel[2])} * (weight / 255);
    }
    return sum;
}

/// Applies a table to the colours of a cube. Returns red, green and blue of each, 0 to 255.
std::vector<float> MakeColours(const Texture* table, int size) {
    std::vector<float> colours;
    colours.reserve(static_cast<size_t>(size) * size * size * 3);
    const bool isAsLarge = table && table->Height() == size;  // then there is nothing to interpolate
    const float step = 1 / static_cast<float>(size - 1);
    for (int b = 0; b < size; b++) {
        for (int g = 0; g < size; g++) {
            for (int r = 0; r < size; r++) {
                if (isAsLarge) {
                    const uint8_t* const pixel = table->GetPicture().At(b * size + r, g);
                    colours.insert(colours.end(), pixel, pixel + 3);
                } else {
                    const Vector3 colour = Look(table, Vector3{float(r), float(g), float(b)} * step) * 255;
                    colours.insert(colours.end(), {colour.x, colour.y, colour.z});
                }
            }
        }
    }
    return colours;
}

/// Returns the matrix that comes closest to a table, by least squares over a grid of colours.
ColourMatrix FitTo(const Texture& table) {
    constexpr int side = 9;
    std::vector<Vector3> colours, changed;
    for (int i = 0; i < side * side * side; i++) {
        const Vector3 steps{float(i % side), float(i / side % side), float(i / side / side)};
        colours.push_back(steps / float(side - 1) - Vector3{0.5f, 0.5f, 0.5f});
        changed.push_back(Look(&table, steps / float(side - 1)));
    }
    const auto count = static_cast<float>(colours.size());
    float square = 0;
    for (const Vector3& colour : colours) square += colour.x * colour.x;

    ColourMatrix matrix;
    for (size_t channel = 0; channel < 3; channel++) {
        const auto valueOf = [channel](const Vector3& colour) {
            return channel == 0 ? colour.x : channel == 1 ? colour.y : colour.z;
        };
        Vector3 slope;
        float middle = 0.5f;
        // Where the table has reached 0 or 1, the matrix may go further, because the result is clamped later.
        // The target value there moves with the matrix.
        for (int round = 0; round < 20; round++) {
            Vector3 slopes;
            float sum = 0;
            for (size_t i = 0; i < colours.size(); i++) {
                const float fitted = middle + Vector3::Dot(slope, colours[i]);
                float aim = valueOf(changed[i]);
                if (aim >= 0.998f) aim = std::max(aim, fitted);
                if (aim <= 0.002f) aim = std::min(aim, fitted);
                slopes += colours[i] * aim;
                sum += aim;
            }
            slope = slopes / square;
            middle = sum / count;
        }
        matrix.rows[channel] = {slope.x, slope.y, slope.z, middle - (slope.x + slope.y + slope.z) / 2};
    }
    return matrix;
}

}  // namespace

Grader::Grader(GraphicsDevice& device) : _device(device), _emptyVertexArray(GpuHandle::Kind::VertexArray) {
    _plain = MakeProgram({});
    _graded = MakeProgram({"GRADED"});
}

Grader::Program Grader::MakeProgram(const std::vector<std::string>& defines) const {
    Program made{GpuProgram(SceneShaders::FullScreenVertex, SceneShaders::GradingFragment, defines)};
    made.scale = made.program.Uniform("scale");
    _device.Use(made.program);
    glUniform1i(made.program.Uniform("picture"), PictureUnit);
    glUniform1i(made.program.Uniform("cube"), CubeUnit);
    return made;
}

ColourMatrix Grader::MatrixFor(const GradingTables& tables) {
    const ColourMatrix &first = MatrixOf(tables.table), &second = MatrixOf(tables.blendTable);
    const float blend = Clamp01(tables.blend);
    const auto mix = [&](float a, float b) { return a + (b - a) * blend; };
    ColourMatrix mixed;
    for (size_t i = 0; i < mixed.rows.size(); i++) {
        const Vector4 &a = first.rows[i], &b = second.rows[i];
        mixed.rows[i] = {mix(a.x, b.x), mix(a.y, b.y), mix(a.z, b.z), mix(a.w, b.w)};
    }
    return mixed;
}

const ColourMatrix& Grader::MatrixOf(const Texture* texture) {
    static const ColourMatrix unchanged;
    const Texture* const table = AsTable(texture);
    if (!table) return unchanged;
    const auto [found, isNew] = _matrices.try_emplace({table->Identity(), table->Revision()});
    if (isNew) found->second = FitTo(*table);
    return found->second;
}

const std::vector<float>& Grader::ColoursOf(const Texture* table, int size) {
    std::vector<float>& colours =
        _colours[{table ? table->Identity() : 0, table ? table->Revision() : 0, static_cast<unsigned>(size)}];
    if (colours.empty()) colours = MakeColours(table, size);
    return colours;
}

void Grader::Copy(const RenderTarget& source, const RenderTarget& target, const GradingTables* tables) {
    _device.BindTexture(PictureUnit, source.ColourTexture());
    Draw(target, tables ? _graded : _plain, tables);
}

void Grader::Draw(const RenderTarget& target, const Program& program, const GradingTables* tables) {
    _device.SetTarget(target);
    _device.SetBlend(BlendMode::None);
    _device.SetDepth(DepthMode::Off);
    _device.SetCull(CullMode::None);
    if (tables) BindCube(*tables);
    _device.Use(program.program);
    if (tables) {  // the outermost colours are half a step inside the cube
        const auto size = static_cast<float>(_size);
        glUniform2f(program.scale, (size - 1) / size, 0.5f / size);
    }
    _device.BindVertexArray(_emptyVertexArray.Id());
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Grader::BindCube(const GradingTables& tables) {
    const Texture* const first = AsTable(tables.table);
    const Texture* const second = AsTable(tables.blendTable);
    const Source source{{first ? first->Identity() : 0, first ? first->Revision() : 0},
                        {second ? second->Identity() : 0, second ? second->Revision() : 0},
                        Clamp01(tables.blend)};
    const bool isKnown = _cube && source == _source;
    if (!_cube) _cube = GpuHandle(GpuHandle::Kind::Texture);
    _device.BindTexture3D(CubeUnit, _cube.Id());
    if (isKnown) return;

    _source = source;
    const int size = std::max({2, first ? first->Height() : 0, second ? second->Height() : 0});
    constexpr size_t maxKept = 8;  // each match loads its tables again
    if (_colours.size() > maxKept) _colours.clear();
    // Reuse the colours of both tables: while an effect fades, such as after a death, the blend changes in
    // each frame.
    const auto& from = ColoursOf(first, size);
    const auto& to = ColoursOf(second, size);
    std::vector<uint8_t> colours(from.size() / 3 * 4, 255);
    for (size_t i = 0; i < from.size() / 3; i++) {
        for (size_t part = 0; part < 3; part++) {
            const float start = from[i * 3 + part], end = to[i * 3 + part];
            colours[i * 4 + part] = static_cast<uint8_t>(start + (end - start) * source.blend + 0.5f);
        }
    }
    // A new size needs new storage; drivers reuse it while the size stays the same.
    glTexImage3D(GL_TEXTURE_3D, 0, GL_RGBA8, size, size, size, 0, GL_RGBA, GL_UNSIGNED_BYTE, colours.data());
    if (_size == 0) {
        glTexParameteri(GL_TEXTURE_3D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R})
            glTexParameteri(GL_TEXTURE_3D, side, GL_CLAMP_TO_EDGE);
    }
    _size = size;
}

}  // namespace Engine
