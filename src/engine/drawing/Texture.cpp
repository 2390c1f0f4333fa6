#include "engine/drawing/Texture.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <filesystem>
#include <utility>

#include "engine/runtime/Error.h"
#include "engine/runtime/ThreadPool.h"
#include "engine/scene/Assets.h"

namespace Engine {

namespace {

/// Small pictures keep all mip levels.
constexpr int SmallestSide = 32;
bool HasRoomToShrink(const Picture& picture) {
    return std::min(picture.width, picture.height) > SmallestSide;
}

/// The driver could create the mip levels, but a software renderer takes ten times as long.
std::vector<Picture> MipsOf(Picture picture, int missing) {
    for (; missing > 0 && HasRoomToShrink(picture); missing--) picture = Halve(picture);
    std::vector<Picture> mips;
    mips.push_back(std::move(picture));
    while (std::max(mips.back().width, mips.back().height) > 1) mips.push_back(Halve(mips.back()));
    return mips;
}

void CopyMips(const std::vector<Picture>& mips) {
    for (size_t i = 0; i < mips.size(); i++) {
        glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(i), 0, 0, mips[i].width, mips[i].height, GL_RGBA,
                        GL_UNSIGNED_BYTE, mips[i].pixels.data());
    }
}

}  // namespace

/// A copy that is created in parts: copying everything at once would take longer than a frame.
struct Texture::NextCopy {
    /// For each frame: copying this much takes about 2 ms without a graphics card.
    static constexpr int MaxBytes = 512 << 10;

    int missingMips;
    GpuHandle copy{GpuHandle::Kind::Texture};
    size_t level = 0;  // the mip level and the row from which to continue
    int row = 0;

    /// Returns true once all mip levels are copied.
    bool Continue(const std::vector<Picture>& mips) {
        for (int left = MaxBytes; left > 0 && level < mips.size();) {
            const Picture& picture = mips[level];
            const int rowSize = picture.width * 4;
            const int rows = std::clamp(left / rowSize, 1, picture.height - row);
            glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(level), 0, row, picture.width, rows, GL_RGBA,
                            GL_UNSIGNED_BYTE, picture.At(0, row));
            left -= rows * rowSize;
            row += rows;
            if (row == picture.height) level++, row = 0;
        }
        return level == mips.size();
    }
};

FIELDS(Texture)

Texture::Texture() : Texture(1, 1) {
    std::fill(_picture.pixels.begin(), _picture.pixels.end(), 255);
}

Texture::Texture(int width, int height, TextureFormat format, bool mipmaps)
    : _format(format), _mipmaps(mipmaps) {
    if (width <= 0 || height <= 0) throw ArgumentError("a texture needs a size above zero");
    _picture = Picture(width, height);
    DropAlpha();
}

Texture::Texture(Picture picture, TextureFormat format, bool mipmaps)
    : _picture(std::move(picture)), _format(format), _mipmaps(mipmaps) {
    if (Width() <= 0 || Height() <= 0) throw ArgumentError("a texture needs a size above zero");
    DropAlpha();
}

Texture::Texture(std::shared_ptr<const RenderTarget> target)
    : _format(TextureFormat::Rgba), _mipmaps(false), _isPremultiplied(true), _target(std::move(target)) {
    if (!_target) throw ArgumentNullError("a texture needs a target to show");
}

int Texture::Width() const {
    return _target ? _target->Width() : _picture.width;
}
int Texture::Height() const {
    return _target ? _target->Height() : _picture.height;
}

void Texture::CheckRectangle(int x, int y, int width, int height) const {
    if (_target) throw InvalidOperationError("the pixels of a render target are read with ReadTarget");
    if (x < 0 || y < 0 || width < 0 || height < 0 || width > _picture.width - x ||
        height > _picture.height - y) {
        throw OutOfRangeError("the rectangle is outside the texture");
    }
}

unsigned Texture::NextIdentity() {
    static std::atomic<unsigned> last = 0;  // files are read on several threads
    return ++last;
}

std::string Texture::File() const {
    const std::string file = Assets::Folder() + "/" + Path();
    return file + (std::filesystem::exists(file + ".png") ? ".png" : ".jpg");
}

void Texture::Restore() const {
    if (!_picture.IsEmpty() || Path().empty()) return;
    _picture = _fetched.valid() ? _fetched.get() : ReadPictureFile(File());
}

void Texture::DropPixels() {
    _fetched = {};
    if (MatchesFile()) _picture.pixels = std::vector<uint8_t>();  // {} would keep the memory
}

void Texture::FetchPixels() {
    if (HasPixels() || !MatchesFile() || _fetched.valid() || !GraphicsDevice::Exists()) return;
    const auto read =
        std::make_shared<std::packaged_task<Picture()>>([file = File()] { return ReadPictureFile(file); });
    _fetched = read->get_future();
    ThreadPool::Queue([read] { (*read)(); });
}

void Texture::FetchMips() {
    if (!_mipmaps || !HasPixels() || !MatchesFile() || IsCopied()) return;
    const auto make = std::make_shared<std::packaged_task<std::vector<Picture>()>>(
        [picture = std::move(_picture)]() mutable { return MipsOf(std::move(picture), 0); });
    _fetchedMips = make->get_future();
    ThreadPool::Queue([make] { (*make)(); });
}

std::vector<Picture> Texture::TakeMips(int missingMips) const {
    const bool matchesFile = MatchesFile();
    if (!matchesFile || !_fetchedMips.valid()) {
        Restore();
        return MipsOf(matchesFile ? std::move(_picture) : _picture, missingMips);
    }
    std::vector<Picture> mips = _fetchedMips.get();
    for (; missingMips > 0 && HasRoomToShrink(mips.front()); missingMips--) mips.erase(mips.begin());
    return mips;
}

void Texture::PartChanged(const Part& part) {
    if (part.PixelCount() == 0) return;
    constexpr int cheap = 2048;  // copying this many unchanged pixels costs less than another copy
    for (Part& known : _changes) {
        const Part both{std::min(known.left, part.left), std::min(known.bottom, part.bottom),
                        std::max(known.right, part.right), std::max(known.top, part.top)};
        if (both.PixelCount() - known.PixelCount() - part.PixelCount() > cheap) continue;
        known = both;
        return;
    }
    _changes.push_back(part);
}

void Texture::DropAlpha() {
    if (_format != TextureFormat::Rgb) return;
    for (size_t i = 3; i < _picture.pixels.size(); i += 4) _picture.pixels[i] = 255;
}

std::vector<Color> Texture::GetPixels(int x, int y, int width, int height) const {
    CheckRectangle(x, y, width, height);
    Restore();
    std::vector<Color> colours;
    colours.reserve(static_cast<size_t>(width) * height);
    for (int row = y; row < y + height; row++) {
        for (int column = x; column < x + width; column++) {
            const uint8_t* p = _picture.At(column, row);
            colours.emplace_back(p[0] / 255.0f, p[1] / 255.0f, p[2] / 255.0f, p[3] / 255.0f);
        }
    }
    return colours;
}

const Picture& Texture::GetPicture() const {
    Restore();
    return _picture;
}

void Texture::SetPixels(int x, int y, int width, int height, std::span<const Color> pixels) {
    CheckRectangle(x, y, width, height);
    if (pixels.size() != static_cast<size_t>(width) * height) {
        throw ArgumentError("a rectangle of " + std::to_string(width) + " × " + std::to_string(height) +
                            " does not take " + std::to_string(pixels.size()) + " pixels");
    }
    PartChanged({x, y, x + width, y + height});
    Restore();
    const Color* colour = pixels.data();
    for (int row = y; row < y + height; row++) {
        for (int column = x; column < x + width; column++, colour++) {
            uint8_t* p = _picture.At(column, row);
            p[0] = ToByte(colour->r);
            p[1] = ToByte(colour->g);
            p[2] = ToByte(colour->b);
            p[3] = _format == TextureFormat::Rgb ? 255 : ToByte(colour->a);
        }
    }
}

void Texture::SetPicture(int x, int y, const Picture& part) {
    CheckRectangle(x, y, part.width, part.height);
    PartChanged({x, y, x + part.width, y + part.height});
    Restore();
    for (int row = 0; row < part.height && part.width > 0; row++) {
        std::copy_n(part.At(0, row), static_cast<size_t>(part.width) * 4, _picture.At(x, y + row));
    }
    DropAlpha();
}

void Texture::ReadTarget(const RenderTarget& source, int sourceX, int sourceY, int width, int height, int x,
                         int y) {
    const int left = std::max({0, -sourceX, -x}), bottom = std::max({0, -sourceY, -y});
    const int right = std::min({width, source.Width() - sourceX, Width() - x});
    const int top = std::min({height, source.Height() - sourceY, Height() - y});
    if (right <= left || top <= bottom) return;
    SetPicture(x + left, y + bottom,
               source.Read(sourceX + left, sourceY + bottom, right - left, top - bottom));
}

void Texture::Apply() {
    _revision++;
}

void Texture::Resize(int width, int height) {
    if (_target) throw InvalidOperationError("a render target cannot be resized");
    if (width <= 0 || height <= 0) throw ArgumentError("a texture needs a size above zero");
    _picture = Picture(width, height);
    DropAlpha();
    _changes = {{0, 0, width, height}};
    _revision++;
}

bool Texture::Load(std::span<const uint8_t> bytes, int largestSide) {
    if (_target || !DecodePicture(bytes, _picture, largestSide)) return false;
    bool opaque = true;
    for (size_t i = 3; i < _picture.pixels.size() && opaque; i += 4) opaque = _picture.pixels[i] == 255;
    _format = opaque ? TextureFormat::Rgb : TextureFormat::Rgba;
    _changes = {{0, 0, Width(), Height()}};
    _revision++;
    return true;
}

void Texture::SetAnisoLevel(int level) {
    if (_anisoLevel == level) return;
    _anisoLevel = level;
    _settingsChanged = true;
}

void Texture::SetRepeats(bool repeats) {
    if (_repeats == repeats) return;
    _repeats = repeats;
    _settingsChanged = true;
}

void Texture::Bind(GraphicsDevice& device, int unit, int missingMips) const {
    if (_target) return device.BindTexture(unit, _target->ColourTexture());
    if (_copy && _copiedRevision == _revision) {
        device.BindTexture(unit, _copy.Id());
    } else {
        Upload(device, unit, missingMips);
    }
    if (std::exchange(_settingsChanged, false)) SetSampling(device);
}

void Texture::Upload(GraphicsDevice& device, int unit, int missingMips) const {
    _copiedRevision = _revision;
    if (_mipmaps) {
        const std::vector<Picture> mips = TakeMips(missingMips);
        _changes.clear();
        _missingMips = missingMips;
        MakeCopy(device, unit, static_cast<int>(mips.size()), mips[0].width, mips[0].height);
        CopyMips(mips);
        return;
    }
    Restore();
    std::vector<Part> changes = std::exchange(_changes, {});
    if (MakeCopy(device, unit, 1, _picture.width, _picture.height))
        changes = {{0, 0, _picture.width, std::min(_usedRows, _picture.height)}};
    glPixelStorei(GL_UNPACK_ROW_LENGTH, _picture.width);
    for (const Part& part : changes) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, part.left, part.bottom, part.right - part.left,
                        part.top - part.bottom, GL_RGBA, GL_UNSIGNED_BYTE,
                        _picture.At(part.left, part.bottom));
    }
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
}

bool Texture::MakeCopy(GraphicsDevice& device, int unit, int mips, int width, int height) const {
    const std::array size{width, height};
    const bool isNew = std::exchange(_copiedSize, size) != size || !_copy;
    if (isNew) _copy = GpuHandle(GpuHandle::Kind::Texture);
    device.BindTexture(unit, _copy.Id());
    if (isNew) {
        // Allocate all mip levels at once: if they are added later, drivers copy everything.
        glTexStorage2D(GL_TEXTURE_2D, mips, GL_RGBA8, width, height);
        _settingsChanged = true;
    }
    return isNew;
}

void Texture::ReplaceCopy(GraphicsDevice& device, const std::vector<Picture>& mips, int missingMips) const {
    if (!MatchesFile() || mips.empty()) {
        _nextCopy = nullptr;
        return;
    }
    const bool isNew = !_nextCopy || !_nextCopy->copy || _nextCopy->missingMips != missingMips;
    if (isNew) _nextCopy = std::make_shared<NextCopy>(missingMips);
    device.BindTexture(0, _nextCopy->copy.Id());
    if (isNew) {
        glTexStorage2D(GL_TEXTURE_2D, static_cast<int>(mips.size()), GL_RGBA8, mips[0].width, mips[0].height);
    }
    if (!_nextCopy->Continue(mips)) return;
    _copy = std::move(_nextCopy->copy);
    _nextCopy = nullptr;
    _copiedSize = {mips[0].width, mips[0].height};
    _missingMips = missingMips;
    _settingsChanged = true;
}

std::vector<Picture> Texture::ReadMips(const std::string& file, int missingMips) {
    return MipsOf(ReadPictureFile(file), missingMips);
}

void Texture::SetSampling(const GraphicsDevice& device) const {
    const GLint blended = device.IsSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, _mipmaps ? blended : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    const GLint wrap = _repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    static const bool hasAnisotropy = epoxy_has_gl_extension("GL_EXT_texture_filter_anisotropic");
    if (hasAnisotropy) {
        glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT,
                        static_cast<float>(std::clamp(_anisoLevel, 1, 16)));
    }
}

}  // namespace Engine
