#include "engine/drawing/PaintList.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/PaintAtlas.h"

namespace Engine {

namespace {

/// Glyphs above this size look the same wherever in a pixel they start.
constexpr float LargestQuarteredSize = 40;

std::array<uint8_t, 4> ToBytes(const Color& colour) {
    const float alpha = Clamp01(colour.a);
    const auto byte = [](float value) { return static_cast<uint8_t>(Clamp01(value) * 255 + 0.5f); };
    return {byte(Clamp01(colour.r) * alpha), byte(Clamp01(colour.g) * alpha), byte(Clamp01(colour.b) * alpha),
            byte(alpha)};
}

Rect PartOf(const Rect& whole, float left, float bottom, float right, float top) {
    return {whole.x + whole.width * left, whole.y + whole.height * bottom, whole.width * (right - left),
            whole.height * (top - bottom)};
}

}  // namespace

void PaintList::Clear() {
    _frame = {};
    _clip.reset();
    _vertices.clear();
    _runs.clear();
    _sources.clear();
    _generation = PaintAtlas::Instance().Generation();
}

bool PaintList::IsCurrent() const {
    return _generation == PaintAtlas::Instance().Generation() &&
           std::all_of(_sources.begin(), _sources.end(),
                       [](const Source& source) { return source.texture->Revision() == source.revision; });
}

void PaintList::SetTransform(const Matrix4& toScreen) {
    const Vector2 x{toScreen.At(0, 0), toScreen.At(1, 0)}, y{toScreen.At(0, 1), toScreen.At(1, 1)};
    _frame.scale = {x.Length(), y.Length()};
    _frame.axisX = x.Normalized();
    _frame.axisY = y.Normalized();
    _frame.origin = {toScreen.At(0, 3), toScreen.At(1, 3)};
    constexpr float straight = 0.99999f;
    _frame.isUpright = _frame.axisX.x > straight && _frame.axisY.y > straight;
}

Rect PaintList::ToPixels(const Rect& rectangle) const {
    const Vector2 scale = _frame.scale;
    Rect pixels{rectangle.x * scale.x, rectangle.y * scale.y, rectangle.width * scale.x,
                rectangle.height * scale.y};
    if (!_frame.isUpright) return pixels;
    // Edges on whole pixels are sharp. Lines wider than a quarter of a pixel get at least a whole one, so
    // that they don't disappear.
    const auto fit = [](float& start, float& length) {
        const float first = std::round(start);
        float end = std::round(start + length);
        if (end <= first && length > 0.25f) end = first + 1;
        start = first;
        length = end - first;
    };
    pixels.x += _frame.origin.x;
    pixels.y += _frame.origin.y;
    fit(pixels.x, pixels.width);
    fit(pixels.y, pixels.height);
    return pixels;
}

// Geometry

void PaintList::AddQuad(const std::shared_ptr<const Texture>& page, const Rect& pixels, const Rect& part,
                        const Color& colour) {
    if (!(pixels.width > 0 && pixels.height > 0) || colour.a <= 0) return;
    Rect shown = pixels, uv = part;
    if (_frame.isUpright && _clip) {
        const Vector2 min{std::max(pixels.x, _clip->x), std::max(pixels.y, _clip->y)};
        const Vector2 max{std::min(pixels.x + pixels.width, _clip->x + _clip->width),
                          std::min(pixels.y + pixels.height, _clip->y + _clip->height)};
        if (min.x >= max.x || min.y >= max.y) return;
        shown = Rect::FromCorners(min, max);
        uv = PartOf(part, (min.x - pixels.x) / pixels.width, (min.y - pixels.y) / pixels.height,
                    (max.x - pixels.x) / pixels.width, (max.y - pixels.y) / pixels.height);
    }
    const Corner corners[] = {{shown.Min(), uv.Min()},
                              {{shown.x + shown.width, shown.y}, {uv.x + uv.width, uv.y}},
                              {shown.Max(), uv.Max()},
                              {{shown.x, shown.y + shown.height}, {uv.x, uv.y + uv.height}}};
    if (_frame.isUpright) {
        Emit(page, corners, colour);
    } else {
        AddPolygon(page, corners, colour);
    }
}

void PaintList::AddRoundQuad(const std::shared_ptr<const Texture>& page, const Rect& pixels, const Rect& part,
                             float radius, const Color& colour) {
    radius = std::min({radius, pixels.width / 2, pixels.height / 2});
    if (!(radius > 0)) return AddQuad(page, pixels, part, colour);
    constexpr int steps = 8;  // per quarter circle
    std::vector<Corner> outline;
    for (int i = 0; i < 4 * (steps + 1); i++) {
        const int quarter = i / (steps + 1);
        const float angle =
            Pi / 2 * (static_cast<float>(i % (steps + 1)) / steps + static_cast<float>(quarter));
        const bool isLeft = quarter == 1 || quarter == 2, isLow = quarter >= 2;
        const Vector2 at{(isLeft ? radius : pixels.width - radius) + std::cos(angle) * radius,
                         (isLow ? radius : pixels.height - radius) + std::sin(angle) * radius};
        outline.push_back({pixels.Min() + at, part.Min() + Vector2{at.x / pixels.width * part.width,
                                                                   at.y / pixels.height * part.height}});
    }
    AddPolygon(page, outline, colour);
}

void PaintList::AddPolygon(const std::shared_ptr<const Texture>& page, std::span<const Corner> corners,
                           const Color& colour) {
    std::vector<Corner> polygon(corners.begin(), corners.end());
    if (!_frame.isUpright) {  // upright rectangles are already in screen pixels
        for (Corner& corner : polygon) {
            corner.position =
                _frame.origin + _frame.axisX * corner.position.x + _frame.axisY * corner.position.y;
        }
    }
    if (_clip) {
        const auto cut = [&polygon](float Vector2::*axis, float limit, float sign) {
            std::vector<Corner> kept;
            for (size_t i = 0; i < polygon.size(); i++) {
                const Corner &a = polygon[i], &b = polygon[(i + 1) % polygon.size()];
                const float insideA = (a.position.*axis - limit) * sign,
                            insideB = (b.position.*axis - limit) * sign;
                if (insideA >= 0) kept.push_back(a);
                if ((insideA >= 0) != (insideB >= 0)) {
                    const float t = insideA / (insideA - insideB);
                    kept.push_back({Vector2::Lerp(a.position, b.position, t), Vector2::Lerp(a.uv, b.uv, t)});
                }
            }
            polygon = std::move(kept);
        };
        cut(&Vector2::x, _clip->x, 1);
        cut(&Vector2::x, _clip->x + _clip->width, -1);
        cut(&Vector2::y, _clip->y, 1);
        cut(&Vector2::y, _clip->y + _clip->height, -1);
    }
    for (size_t i = 2; i < polygon.size(); i += 2) {
        const Corner quad[] = {polygon[0], polygon[i - 1], polygon[i],
                               polygon[std::min(i + 1, polygon.size() - 1)]};
        Emit(page, quad, colour);
    }
}

void PaintList::Emit(const std::shared_ptr<const Texture>& page, std::span<const Corner> corners,
                     const Color& colour) {
    if (_runs.empty() || _runs.back().texture != page) _runs.push_back({page, 0});
    const auto bytes = ToBytes(colour);
    for (const Corner& corner : corners) {
        _vertices.push_back({corner.position.x, corner.position.y, corner.uv.x, corner.uv.y, bytes});
    }
    _runs.back().vertexCount += corners.size();
}

std::pair<std::shared_ptr<const Texture>, Rect> PaintList::Find(const std::shared_ptr<Texture>& texture,
                                                                const Rect& part, float reduction) {
    const int level = std::clamp(static_cast<int>(std::lround(std::log2(std::max(reduction, 0.01f)))), 0, 8);
    if (const auto* region = PaintAtlas::Instance().TexturePart(*texture, part, level)) {
        const bool known = std::any_of(_sources.begin(), _sources.end(),
                                       [&](const Source& source) { return source.texture == texture; });
        if (!known) _sources.push_back({texture, texture->Revision()});
        return {region->page, region->part};
    }
    const auto width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
    return {texture, {part.x / width, part.y / height, part.width / width, part.height / height}};
}

// Shapes

void PaintList::AddRectangle(const Rect& rectangle, const Color& colour) {
    const auto& white = PaintAtlas::Instance().White();
    AddQuad(white.page, ToPixels(rectangle), white.part, colour);
}

void PaintList::AddRoundedRectangle(const Rect& rectangle, float radius, const Color& colour, float lineWidth,
                                    float softness) {
    const Rect pixels = ToPixels(rectangle);
    if (!(pixels.width > 0 && pixels.height > 0)) return;
    const float scale = std::min(_frame.scale.x, _frame.scale.y);
    const float half = std::min(pixels.width, pixels.height) / 2;
    const float line =
        lineWidth > 0 ? std::clamp(std::round(lineWidth * scale), 1.0f, std::max(1.0f, half)) : 0;
    const float round = std::min(radius * scale, half);
    const float soft = softness * scale;

    const auto& corner = PaintAtlas::Instance().Corner(round, line, soft);
    const auto size = static_cast<float>(PaintAtlas::CornerSize(round, line, soft));
    const float extent = std::max(round, line);
    const float texel = corner.part.width / size;

    // Three columns and rows; the outer ones run from the start of the corner to one pixel beyond its end.
    const float xs[] = {pixels.x + extent - size + 1, pixels.x + extent, pixels.x + pixels.width - extent,
                        pixels.x + pixels.width - extent + size - 1};
    const float ys[] = {pixels.y + extent - size + 1, pixels.y + extent, pixels.y + pixels.height - extent,
                        pixels.y + pixels.height - extent + size - 1};
    const auto along = [&](int slot, float origin) -> std::pair<float, float> {  // start and length
        const float reach = texel * (size - 1);
        if (slot == 0) return {origin + texel + reach, -reach};
        if (slot == 2) return {origin + texel, reach};
        return {origin + texel / 2, 0};
    };
    for (int row = 0; row < 3; row++) {
        for (int column = 0; column < 3; column++) {
            if (row == 1 && column == 1 && line > 0) continue;  // an outline is empty inside
            const auto [u, width] = along(column, corner.part.x);
            const auto [v, height] = along(row, corner.part.y);
            AddQuad(corner.page, {xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]},
                    {u, v, width, height}, colour);
        }
    }
}

void PaintList::AddLine(Vector2 from, Vector2 to, float width, const Color& colour) {
    const Vector2 along = (to - from).Normalized();
    if (along == Vector2::Zero) return;
    const Frame frame = _frame;
    const auto turn = [&](Vector2 v) { return frame.axisX * v.x + frame.axisY * v.y; };
    _frame.origin = frame.origin + turn(Vector2::Scale(from, frame.scale));
    _frame.axisX = turn(along);
    _frame.axisY = turn({-along.y, along.x});
    _frame.isUpright = false;
    AddRoundedRectangle({0, -width / 2, Vector2::Distance(from, to), width}, 0, colour);
    _frame = frame;
}

void PaintList::AddImage(const Sprite& sprite, const Rect& rectangle, const Color& colour,
                         float pixelsPerUnit) {
    const Rect pixels = ToPixels(rectangle);
    const Rect source = sprite.Rectangle();
    if (!(pixels.width > 0 && pixels.height > 0)) return;
    const SpriteBorder border = sprite.GetBorder();
    if (border.IsEmpty()) {
        const auto [page, part] = Find(sprite.GetTexture(), source,
                                       std::min(source.width / pixels.width, source.height / pixels.height));
        AddQuad(page, pixels, part, colour);
        return;
    }

    const float scale = std::min(_frame.scale.x, _frame.scale.y) / std::max(pixelsPerUnit, 0.001f);
    const auto [page, part] = Find(sprite.GetTexture(), source, 1 / std::max(scale, 0.001f));
    // Edges that don't fit next to each other shrink together.
    const auto cut = [&](float start, float length, float first, float last, float sourceLength,
                         float(&at)[4], float(&uv)[4]) {
        const float fit = std::min(1.0f, length / std::max(0.001f, (first + last) * scale));
        at[0] = start;
        at[1] = start + std::round(first * scale * fit);
        at[2] = start + length - std::round(last * scale * fit);
        at[3] = start + length;
        uv[0] = 0;
        uv[1] = first / sourceLength;
        uv[2] = 1 - last / sourceLength;
        uv[3] = 1;
    };
    float xs[4], ys[4], us[4], vs[4];
    cut(pixels.x, pixels.width, border.left, border.right, source.width, xs, us);
    cut(pixels.y, pixels.height, border.bottom, border.top, source.height, ys, vs);
    for (int row = 0; row < 3; row++) {
        for (int column = 0; column < 3; column++) {
            AddQuad(page, {xs[column], ys[row], xs[column + 1] - xs[column], ys[row + 1] - ys[row]},
                    PartOf(part, us[column], vs[row], us[column + 1], vs[row + 1]), colour);
        }
    }
}

void PaintList::AddPartialImage(const Sprite& sprite, const Rect& rectangle, const Color& colour,
                                const Fill& fill) {
    const float amount = Clamp01(fill.amount);
    const Rect pixels = ToPixels(rectangle);
    if (amount <= 0 || !(pixels.width > 0 && pixels.height > 0)) return;
    const Rect source = sprite.Rectangle();
    const auto [page, part] = Find(sprite.GetTexture(), source,
                                   std::min(source.width / pixels.width, source.height / pixels.height));
    if (fill.method != FillMethod::Radial360) {
        const float start = fill.origin == 0 ? 0 : 1 - amount;
        const bool horizontal = fill.method == FillMethod::Horizontal;
        const Vector2 from = horizontal ? Vector2{start, 0} : Vector2{0, start};
        const Vector2 to = horizontal ? Vector2{start + amount, 1} : Vector2{1, start + amount};
        AddQuad(page, PartOf(pixels, from.x, from.y, to.x, to.y), PartOf(part, from.x, from.y, to.x, to.y),
                colour);
        return;
    }

    // Draw slices between the centre and the edge, cut at the corners. Angles are clockwise from the bottom.
    const auto cornerAt = [&](float angle) {
        const Vector2 direction{-std::sin(angle), -std::cos(angle)};
        const float reach = 0.5f / std::max(std::abs(direction.x), std::abs(direction.y));
        const Vector2 at = Vector2{0.5f, 0.5f} + direction * reach;
        return Corner{pixels.Min() + Vector2::Scale(at, pixels.Size()),
                      part.Min() + Vector2::Scale(at, part.Size())};
    };
    const Corner centre{pixels.Center(), part.Center()};
    const float sign = fill.clockwise ? 1.0f : -1.0f;
    const float first =
        -Pi / 2 * static_cast<float>(fill.origin);  // right, top and left follow counter-clockwise
    float done = 0;
    for (int i = 0; i < 5 && done < amount; i++) {
        const float next = std::min(amount, 0.125f + 0.25f * static_cast<float>(i));
        const Corner slice[] = {centre, cornerAt(first + sign * 2 * Pi * done),
                                cornerAt(first + sign * 2 * Pi * next)};
        AddPolygon(page, slice, colour);
        done = next;
    }
}

void PaintList::AddTexture(const std::shared_ptr<Texture>& texture, const Rect& rectangle,
                           const Color& colour, const Rect& part, float radius, bool slides) {
    if (!texture) return AddRoundedRectangle(rectangle, radius, colour);
    const Rect pixels = ToPixels(rectangle);
    radius *= std::min(_frame.scale.x, _frame.scale.y);
    if (slides) return AddRoundQuad(texture, pixels, part, radius, colour);
    const auto width = static_cast<float>(texture->Width()), height = static_cast<float>(texture->Height());
    const Rect source{part.x * width, part.y * height, part.width * width, part.height * height};
    const bool isInside = source.x >= 0 && source.y >= 0 && source.width >= 1 && source.height >= 1 &&
                          source.x + source.width <= width && source.y + source.height <= height;
    if (!isInside) return AddQuad(texture, pixels, part, colour);  // mirrored or repeated
    const auto [page, uv] =
        Find(texture, source, std::min(source.width / pixels.width, source.height / pixels.height));
    AddRoundQuad(page, pixels, uv, radius, colour);
}

void PaintList::AddText(const TextLayout& layout, Vector2 origin, const Color& colour, bool isShadow) {
    auto& atlas = PaintAtlas::Instance();
    const float scale = std::min(_frame.scale.x, _frame.scale.y);
    const float pixelSize = std::round(layout.Size() * scale * 4) / 4;
    if (pixelSize < 1) return;
    const Vector2 offset = _frame.isUpright ? _frame.origin : Vector2{};
    const float reach = pixelSize * 2;  // no letter extends further up or down
    for (const TextLayout::Glyph& glyph : layout.Glyphs()) {
        Vector2 pen = Vector2::Scale(origin + glyph.position, _frame.scale) + offset;
        int quarter = 0;
        if (_frame.isUpright) {
            pen.y = std::round(pen.y);
            if (pixelSize <= LargestQuarteredSize) {
                pen.x = std::round(pen.x * 4) / 4;
                quarter = static_cast<int>((pen.x - std::floor(pen.x)) * 4);
                pen.x = std::floor(pen.x);
            } else {
                pen.x = std::round(pen.x);
            }
            // Skip hidden letters: a long chat has more letters than the atlas has room for.
            if (_clip && (pen.y + reach < _clip->y || pen.y - reach > _clip->y + _clip->height)) continue;
        }
        const auto& region = atlas.Glyph(*glyph.face, glyph.glyph, pixelSize, quarter);
        if (region.width == 0) continue;
        Color own = colour;
        if (glyph.colour && !isShadow) own = glyph.colour->WithAlpha(glyph.colour->a * colour.a);
        AddQuad(region.page,
                {pen.x + static_cast<float>(region.left), pen.y + static_cast<float>(region.bottom),
                 static_cast<float>(region.width), static_cast<float>(region.height)},
                region.part, own);
    }
}

}  // namespace Engine
