#pragma once

#include <array>
#include <cstdint>
#include <future>
#include <limits>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/Picture.h"
#include "engine/math/Color.h"
#include "engine/scene/Asset.h"

namespace Engine {

enum class TextureFormat {
    Rgb,  // opaque: alpha is ignored when written and reads as 1
    Rgba,
};

/// A picture that is shown by materials and images and that code can read and write. Rows go from the bottom
/// up.
///
/// The pixels in memory are authoritative, and available even without a display. Changes reach the graphics
/// card when the texture is next drawn after Apply.
class Texture : public Asset {
    REFLECTED(Texture, Asset)

  public:
    /// Creates a single white pixel.
    Texture();
    Texture(int width, int height, TextureFormat format = TextureFormat::Rgba, bool mipmaps = true);
    /// A picture from a file may have only its size: the pixels are read when they are needed.
    explicit Texture(Picture picture, TextureFormat format = TextureFormat::Rgba, bool mipmaps = true);
    /// Shows what is drawn into the target.
    explicit Texture(std::shared_ptr<const RenderTarget> target);

    int Width() const;
    int Height() const;
    TextureFormat Format() const { return _format; }

    // Pixels, row by row from the bottom left

    std::vector<Color> GetPixels() const { return GetPixels(0, 0, Width(), Height()); }
    std::vector<Color> GetPixels(int x, int y, int width, int height) const;
    void SetPixels(std::span<const Color> pixels) { SetPixels(0, 0, Width(), Height(), pixels); }
    void SetPixels(int x, int y, int width, int height, std::span<const Color> pixels);
    /// Returns all pixels as bytes.
    const Picture& GetPicture() const;
    /// Whether the pixels are in memory. Those of a file are dropped once the graphics card has a copy, and
    /// read again when needed.
    bool HasPixels() const { return !_picture.IsEmpty(); }
    /// Frees the pixels. Call this if they won't be needed for a while. Pixels that are not in a file are
    /// kept.
    void DropPixels();
    /// Reads dropped pixels on a worker thread, so that nothing waits for them later. Does nothing if there
    /// is no graphics device, because they are not needed then.
    void FetchPixels();
    /// Creates the mip levels of a picture from a file on a worker thread. Call this if the texture will soon
    /// be copied to the graphics card, and don't read its pixels until then: they would be read from the file
    /// again.
    void FetchMips();
    void SetPicture(int x, int y, const Picture& part);
    /// Copies a rectangle of a render target to (x, y). Pixels outside the target or this texture are left
    /// out.
    void ReadTarget(const RenderTarget& source, int sourceX, int sourceY, int width, int height, int x,
                    int y);
    /// Makes the pixels written since the last call visible.
    void Apply();
    /// All pixels become black, and transparent if the format has alpha.
    void Resize(int width, int height);

    // Files

    /// Decodes PNG or JPEG and takes over the picture's size and format. Returns false and leaves the texture
    /// unchanged if the picture is damaged or too large.
    bool Load(std::span<const uint8_t> bytes, int largestSide = LargestPictureSide);
    std::vector<uint8_t> ToJpeg(int quality = 75) const { return EncodeJpeg(GetPicture(), quality); }
    std::vector<uint8_t> ToPng() const { return EncodePng(GetPicture()); }

    // Drawing

    /// 1 is off; higher values keep surfaces sharp at flat viewing angles.
    int AnisoLevel() const { return _anisoLevel; }
    void SetAnisoLevel(int level);
    /// Whether it repeats beyond its edges. Otherwise, the outermost pixels continue.
    bool Repeats() const { return _repeats; }
    void SetRepeats(bool repeats);

    /// Sets how many rows from the bottom are in use so far: new copies leave out the others. Not for
    /// textures with mip levels.
    void SetUsedRows(int count) { _usedRows = count; }

    /// Whether the colours are already multiplied by their alpha, as in a render target.
    bool IsPremultiplied() const { return _isPremultiplied; }
    void SetPremultiplied(bool isPremultiplied) { _isPremultiplied = isPremultiplied; }

    /// A number that no other texture has or had.
    unsigned Identity() const { return _identity; }
    /// Increases with each visible change of its own pixels, but not when something is drawn into its target.
    unsigned Revision() const { return _revision; }
    /// The render target that it shows, or null for a texture with its own pixels.
    const RenderTarget* Target() const { return _target.get(); }
    /// Binds the graphics card's copy. If it is missing or outdated, it is created first, without the given
    /// number of largest mip levels.
    void Bind(GraphicsDevice& device, int unit, int missingMips = 0) const;
    /// Whether the graphics card has a copy, even an outdated one.
    bool IsCopied() const { return static_cast<bool>(_copy); }
    /// How many of the largest mip levels were to be left out of the copy. Small textures may lack fewer.
    int MissingMips() const { return _missingMips; }
    /// Whether it shows an unchanged file, so that its pixels can be read again at any time.
    bool MatchesFile() const { return _revision == 1 && _changes.empty() && !Path().empty(); }
    std::string File() const;
    /// Reads a texture's file, on any thread. Returns all mip levels down to a single pixel, without the
    /// given number of largest ones.
    static std::vector<Picture> ReadMips(const std::string& file, int missingMips);
    /// Replaces the copy with one that has these mip levels. Call this in each frame until MissingMips
    /// returns the given number: each call copies a part, and the current copy is shown until then.
    void ReplaceCopy(GraphicsDevice& device, const std::vector<Picture>& mips, int missingMips) const;

  private:
    struct Part {
        int left, bottom, right, top;
        int PixelCount() const { return (right - left) * (top - bottom); }
    };

    static unsigned NextIdentity();
    void CheckRectangle(int x, int y, int width, int height) const;
    void PartChanged(const Part& part);
    void DropAlpha();
    void Restore() const;
    /// Returns the mip levels for the graphics card, without the given number of largest ones.
    std::vector<Picture> TakeMips(int missingMips) const;
    void Upload(GraphicsDevice& device, int unit, int missingMips) const;
    /// Binds a copy of that size. Returns true if it is new and its pixels have yet to be copied.
    bool MakeCopy(GraphicsDevice& device, int unit, int mips, int width, int height) const;
    void SetSampling(const GraphicsDevice& device) const;

    struct NextCopy;

    const unsigned _identity = NextIdentity();
    mutable Picture _picture;  // may lack the pixels of a file: see HasPixels
    mutable std::future<Picture> _fetched;
    mutable std::future<std::vector<Picture>> _fetchedMips;
    TextureFormat _format;
    bool _mipmaps;
    bool _repeats = false;
    bool _isPremultiplied = false;
    int _anisoLevel = 1;
    int _usedRows = std::numeric_limits<int>::max();
    unsigned _revision = 1;
    std::shared_ptr<const RenderTarget> _target;

    mutable GpuHandle _copy;
    mutable std::shared_ptr<NextCopy> _nextCopy;  // while it is being created
    mutable unsigned _copiedRevision = 0;
    mutable std::array<int, 2> _copiedSize{};  // of its largest mip level
    mutable int _missingMips = 0;
    mutable bool _settingsChanged = false;
    mutable std::vector<Part> _changes;  // since the copy was last updated
};

}  // namespace Engine
