#include "tarnwick/ui/TextureScaler.h"

#include <algorithm>
#include <functional>
#include <thread>

#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick {

using Engine::AssetRef;
using Engine::Color;
using Engine::Texture;

namespace {

/// Calls `fill` for slices of the rows, in parallel. The last slice includes the remainder.
void ForRows(int rows, const std::function<void(int start, int end)>& fill) {
    const int workers = std::clamp(int(std::thread::hardware_concurrency()), 1, rows);
    const int slice = rows / workers;
    std::vector<std::jthread> threads;
    for (int i = 0; i < workers - 1; i++) threads.emplace_back(fill, slice * i, slice * (i + 1));
    fill(slice * (workers - 1), rows);
}

void Resize(Texture& texture, int newWidth, int newHeight, std::span<const Color> pixels) {
    texture.Resize(newWidth, newHeight);
    texture.SetPixels(pixels);
    texture.Apply();
}

}  // namespace

Color TextureScaler::LerpUnclamped(const Color& a, const Color& b, float factor) {
    return {a.r + (b.r - a.r) * factor, a.g + (b.g - a.g) * factor, a.b + (b.b - a.b) * factor,
            a.a + (b.a - a.a) * factor};
}

void TextureScaler::Scale(Texture& texture, int newWidth, int newHeight) {
    newWidth = std::max(1, newWidth);
    newHeight = std::max(1, newHeight);
    const std::vector<Color> source = texture.GetPixels();
    const int width = texture.Width(), height = texture.Height();
    // Each sample has a neighbour to the right and above, unless the picture is only one pixel wide or
    // high.
    const float stepX = float(width - 1) / float(newWidth), stepY = float(height - 1) / float(newHeight);
    std::vector<Color> result(size_t(newWidth) * size_t(newHeight));

    ForRows(newHeight, [&](int start, int end) {
        for (int y = start; y < end; y++) {
            const int row = std::min(int(float(y) * stepY), height - 1);
            const Color* const below = &source[size_t(row) * size_t(width)];
            const Color* const above = &source[size_t(std::min(row + 1, height - 1)) * size_t(width)];
            const float up = float(y) * stepY - float(row);
            for (int x = 0; x < newWidth; x++) {
                const int left = std::min(int(float(x) * stepX), width - 1);
                const int right = std::min(left + 1, width - 1);
                const float across = float(x) * stepX - float(left);
                result[size_t(y) * size_t(newWidth) + size_t(x)] =
                    LerpUnclamped(LerpUnclamped(below[left], below[right], across),
                                  LerpUnclamped(above[left], above[right], across), up);
            }
        }
    });
    Resize(texture, newWidth, newHeight, result);
}

void TextureScaler::ScalePoint(Texture& texture, int newWidth, int newHeight) {
    newWidth = std::max(1, newWidth);
    newHeight = std::max(1, newHeight);
    const std::vector<Color> source = texture.GetPixels();
    const int width = texture.Width(), height = texture.Height();
    const float stepX = float(width) / float(newWidth), stepY = float(height) / float(newHeight);
    std::vector<Color> result(size_t(newWidth) * size_t(newHeight));

    ForRows(newHeight, [&](int start, int end) {
        for (int y = start; y < end; y++) {
            const int row = std::min(int(float(y) * stepY), height - 1);
            for (int x = 0; x < newWidth; x++) {
                const int column = std::min(int(float(x) * stepX), width - 1);
                result[size_t(y) * size_t(newWidth) + size_t(x)] =
                    source[size_t(row) * size_t(width) + size_t(column)];
            }
        }
    });
    Resize(texture, newWidth, newHeight, result);
}

AssetRef<Texture> TextureScaler::LoadTexture(std::span<const uint8_t> bytes, int largestSide) {
    const auto texture = Engine::MakeAsset<Texture>(1, 1, Engine::TextureFormat::Rgb, false);
    texture->SetPixels(std::vector{Color::White});
    if (!texture->Load(bytes, largestSide)) {
        Log::Of<TextureScaler>().Error("a picture of " + std::to_string(bytes.size()) +
                                       " bytes could not be read");
    }
    return texture;
}

}  // namespace Vornhelm::Tarnwick
