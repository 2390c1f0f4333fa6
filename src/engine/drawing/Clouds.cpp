#include "engine/drawing/Clouds.h"

#include "engine/math/Random.h"

namespace Engine {

namespace {

constexpr int Size = 256;

float Soften(float from, float to, float value) {
    const float t = Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

/// Adds smooth noise that repeats after the given number of cells.
void AddNoise(std::vector<float>& heights, int cells, float weight, Random& random) {
    std::vector<float> corners(static_cast<size_t>(cells) * cells);
    for (float& corner : corners) corner = random.Float(0, weight);
    const auto at = [&](int x, int y) { return corners[static_cast<size_t>(y % cells * cells + x % cells)]; };
    const float scale = static_cast<float>(cells) / Size;
    for (int y = 0; y < Size; y++) {
        for (int x = 0; x < Size; x++) {
            const float u = static_cast<float>(x) * scale, v = static_cast<float>(y) * scale;
            const int i = static_cast<int>(u), j = static_cast<int>(v);
            const float a = Soften(0, 1, u - static_cast<float>(i)),
                        b = Soften(0, 1, v - static_cast<float>(j));
            heights[static_cast<size_t>(y * Size + x)] += (at(i, j) * (1 - a) + at(i + 1, j) * a) * (1 - b) +
                                                          (at(i, j + 1) * (1 - a) + at(i + 1, j + 1) * a) * b;
        }
    }
}

Picture PaintClouds() {
    std::vector<float> heights(Size * Size);
    Random random(12);
    float weight = 0.4f;
    for (int cells = 5; cells < Size; cells *= 2, weight *= 0.6f) AddNoise(heights, cells, weight, random);
    Picture picture(Size, Size);
    for (size_t i = 0; i < heights.size(); i++) {
        // Thick clouds are grey in the middle.
        const float light = 1 - 0.08f * Soften(0.6f, 0.85f, heights[i]);
        uint8_t* const pixel = &picture.pixels[i * 4];
        pixel[0] = pixel[1] = pixel[2] = ToByte(light);
        pixel[3] = ToByte(Soften(0.47f, 0.7f, heights[i]));
    }
    return picture;
}

}  // namespace

const AssetRef<Texture>& CloudSheet() {
    thread_local const AssetRef<Texture> texture([] {
        const auto sheet = std::make_shared<Texture>(PaintClouds());
        sheet->SetRepeats(true);
        return sheet;
    }());
    return texture;
}

}  // namespace Engine
