#include "engine/drawing/Billboards.h"

#include <cmath>

namespace Engine {

void Billboards::Add(const Vector3& centre, const Vector3& right, const Vector3& up, const Color& colour,
                     const Rect& part) {
    const Mesh::Colour bytes{ToByte(colour.r), ToByte(colour.g), ToByte(colour.b), ToByte(colour.a)};
    const Vector2 min = part.Min(), max = part.Max();
    for (const auto& [x, y, uv] :
         {std::tuple(-1.0f, -1.0f, min), std::tuple(-1.0f, 1.0f, Vector2{min.x, max.y}),
          std::tuple(1.0f, 1.0f, max), std::tuple(1.0f, -1.0f, Vector2{max.x, min.y})}) {
        _vertices.push_back(centre + right * x + up * y);
        _uvs.push_back(uv);
        _colours.push_back(bytes);
    }
}

void Billboards::WriteTo(Mesh& mesh) const {
    std::vector<uint32_t> triangles;
    triangles.reserve(_vertices.size() / 4 * 6);
    for (uint32_t first = 0; first < _vertices.size(); first += 4) {
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
    }
    mesh.SetVertices(_vertices);
    mesh.SetUvs(_uvs);
    mesh.SetColours(_colours);
    mesh.SetTriangles(std::move(triangles));
}

const AssetRef<Texture>& Billboards::SoftSpot() {
    static const auto& texture = *new AssetRef<Texture>([] {
        constexpr int size = 64;
        Picture picture(size, size);
        for (int y = 0; y < size; y++) {
            for (int x = 0; x < size; x++) {
                const float dx = (static_cast<float>(x) + 0.5f) / size * 2 - 1;
                const float dy = (static_cast<float>(y) + 0.5f) / size * 2 - 1;
                const float inside = Clamp01(1 - std::sqrt(dx * dx + dy * dy));
                uint8_t* pixel = picture.At(x, y);
                pixel[0] = pixel[1] = pixel[2] = 255;
                pixel[3] = ToByte(inside * inside * (3 - 2 * inside));
            }
        }
        return std::make_shared<Texture>(std::move(picture));
    }());
    return texture;
}

}  // namespace Engine
