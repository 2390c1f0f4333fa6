#include "engine/drawing/PaintAtlas.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace Engine {

namespace {

constexpr int PageSize = 1024;
constexpr size_t MaxPages = 8;
/// Larger pictures would fill a page too quickly, and there are few of them on a screen.
constexpr int LargestSide = 512;
/// A texture that has changed this often will change again.
constexpr unsigned MaxRevisions = 50;

Picture WhiteCoverage(int width, int height) {
    Picture picture(width, height);
    std::fill(picture.pixels.begin(), picture.pixels.end(), 255);
    return picture;
}

void SetCoverage(uint8_t* pixel, float coverage) {
    std::fill_n(pixel, 4, ToByte(coverage));
}

}  // namespace

PaintAtlas& PaintAtlas::Instance() {
    static auto& atlas = *new PaintAtlas;
    return atlas;
}

size_t PaintAtlas::KeyHash::operator()(const Key& key) const {
    uint64_t hash = reinterpret_cast<uintptr_t>(key.object);
    for (const uint64_t part : {key.a, key.b, key.c})
        hash = (hash ^ part) * 0x9e3779b97f4a7c15 + (hash >> 29);
    return hash ^ hash >> 32;
}

std::pair<PaintAtlas::Page*, PaintAtlas::Shelf*> PaintAtlas::FindShelf(int width, int height) {
    std::pair<Page*, Shelf*> best;
    for (Page& page : _pages) {
        for (Shelf& shelf : page.shelves) {
            const bool fits =
                shelf.x + width <= PageSize && height <= shelf.height && height * 2 > shelf.height;
            if (fits && (!best.second || shelf.height < best.second->height)) best = {&page, &shelf};
        }
    }
    if (best.second) return best;
    if (_pages.empty() || _pages.back().Top() + height > PageSize) {
        _pages.push_back({std::make_shared<Texture>(PageSize, PageSize, TextureFormat::Rgba, false), {}});
        _pages.back().texture->SetPremultiplied(true);
    }
    Page& page = _pages.back();
    const int bottom = page.Top();
    page.shelves.push_back({bottom, std::min(PageSize - bottom, (height + 7) / 8 * 8)});
    return {&page, &page.shelves.back()};
}

PaintAtlas::Region PaintAtlas::Add(const Picture& picture) {
    // Extend the edge of the picture by one pixel, so that its neighbours don't bleed into it.
    const int width = picture.width + 2, height = picture.height + 2;
    const auto [page, shelf] = FindShelf(width, height);

    Picture framed(width, height);
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            std::copy_n(
                picture.At(std::clamp(x - 1, 0, picture.width - 1), std::clamp(y - 1, 0, picture.height - 1)),
                4, framed.At(x, y));
        }
    }
    page->texture->SetPicture(shelf->x, shelf->bottom, framed);
    page->texture->SetUsedRows(page->Top());  // copying a whole new page would take longer than a frame
    page->texture->Apply();
    constexpr float unit = 1.0f / PageSize;
    const Region region{
        page->texture,
        {static_cast<float>(shelf->x + 1) * unit, static_cast<float>(shelf->bottom + 1) * unit,
         static_cast<float>(picture.width) * unit, static_cast<float>(picture.height) * unit}};
    shelf->x += width;
    return region;
}

const PaintAtlas::GlyphRegion& PaintAtlas::Glyph(const FontFace& face, uint32_t glyph, float pixelSize,
                                                 int quarter) {
    const Key key{&face, glyph, static_cast<uint64_t>(std::lround(pixelSize * 64)),
                  static_cast<uint64_t>(quarter)};
    const auto found = _regions.find(key);
    if (found != _regions.end()) return found->second;

    const auto drawn = face.Draw(glyph, pixelSize, static_cast<float>(quarter) / 4);
    GlyphRegion region;
    if (drawn.width > 0 && drawn.height > 0 && std::max(drawn.width, drawn.height) < PageSize - 2) {
        Picture picture(drawn.width, drawn.height);
        for (size_t i = 0; i < drawn.coverage.size(); i++)
            std::fill_n(&picture.pixels[i * 4], 4, drawn.coverage[i]);
        region = {Add(picture), drawn.left, drawn.bottom, drawn.width, drawn.height};
    }
    return _regions.emplace(key, std::move(region)).first->second;
}

const PaintAtlas::Region* PaintAtlas::TexturePart(const Texture& texture, const Rect& part, int level) {
    if (texture.Target() || texture.Revision() > MaxRevisions || (texture.IsCopied() && !texture.HasPixels()))
        return nullptr;
    const auto left = static_cast<int>(part.x), bottom = static_cast<int>(part.y);
    const int width = std::min(static_cast<int>(std::ceil(part.width)), texture.Width() - left);
    const int height = std::min(static_cast<int>(std::ceil(part.height)), texture.Height() - bottom);
    if (std::max(width, height) >> level > LargestSide) return nullptr;

    const Key key{&texture, static_cast<uint64_t>(left) << 32 | static_cast<uint64_t>(bottom),
                  static_cast<uint64_t>(width) << 32 | static_cast<uint64_t>(height),
                  static_cast<uint64_t>(texture.Identity()) << 32 | texture.Revision() << 8 |
                      static_cast<uint64_t>(level)};
    const auto found = _regions.find(key);
    if (found != _regions.end()) return &found->second;

    Picture picture(width, height);
    for (int y = 0; y < height; y++) {
        std::copy_n(texture.GetPicture().At(left, bottom + y), static_cast<size_t>(width) * 4,
                    picture.At(0, y));
    }
    for (int i = 0; i < level; i++) picture = Halve(picture);
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
        const int alpha = picture.pixels[i + 3];
        for (int k = 0; k < 3; k++) {
            picture.pixels[i + k] = static_cast<uint8_t>((picture.pixels[i + k] * alpha + 127) / 255);
        }
    }
    return &_regions.emplace(key, GlyphRegion{Add(picture)}).first->second;
}

int PaintAtlas::CornerSize(float radius, float lineWidth, float softness) {
    return static_cast<int>(std::ceil(std::max(radius, lineWidth) + softness)) + 2;
}

const PaintAtlas::Region& PaintAtlas::Corner(float radius, float lineWidth, float softness) {
    const auto bits = [](float value) { return static_cast<uint64_t>(std::lround(value * 16)); };
    static const char kind = 0;
    const Key key{&kind, bits(radius), bits(lineWidth), bits(softness)};
    const auto found = _regions.find(key);
    if (found != _regions.end()) return found->second;

    const int size = CornerSize(radius, lineWidth, softness);
    const float straight = std::max(radius, lineWidth) - radius;  // before the round part begins
    Picture picture(size, size);
    for (int y = 0; y < size; y++) {
        for (int x = 0; x < size; x++) {
            const float dx = static_cast<float>(x) - 0.5f - straight,
                        dy = static_cast<float>(y) - 0.5f - straight;
            const float outside = std::hypot(std::max(dx, 0.0f), std::max(dy, 0.0f)) +
                                  std::min(std::max(dx, dy), 0.0f) - radius;
            float coverage = 0;
            if (softness > 0) {
                const float t = 1 - Clamp01((outside + 0.5f) / softness);
                coverage = t * t * (3 - 2 * t);
            } else {
                coverage = Clamp01(0.5f - outside);
                if (lineWidth > 0) coverage -= Clamp01(0.5f - outside - lineWidth);
            }
            SetCoverage(picture.At(x, y), coverage);
        }
    }
    return _regions.emplace(key, GlyphRegion{Add(picture)}).first->second;
}

const PaintAtlas::Region& PaintAtlas::White() {
    static const char kind = 0;
    const Key key{&kind, 0, 0, 0};
    const auto found = _regions.find(key);
    if (found != _regions.end()) return found->second;
    Region region = Add(WhiteCoverage(4, 4));
    // A single point, so that stretching it never reaches the edge.
    region.part = {region.part.Center().x, region.part.Center().y, 0, 0};
    return _regions.emplace(key, GlyphRegion{region}).first->second;
}

void PaintAtlas::ClearIfTooLarge() {
    if (_pages.size() > MaxPages) Clear();
}

void PaintAtlas::Clear() {
    _pages.clear();
    _regions.clear();
    _generation++;
}

}  // namespace Engine
