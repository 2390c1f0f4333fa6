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
    Rgb,  // opaque: alpha is dropped when it is written and reads as 1
    Rgba,
};

/// A picture that materials and images show, and that code may read and write. Rows run from the bottom up.
///
/// The pixels in memory are what counts; they exist without any display. The graphics card gets its copy when
/// the texture is next drawn after Apply.
class Texture : public Asset {
    REFLECTED(Texture, Asset)

  public:
    /// One white pixel.
    Texture();
    Texture(int width, int height, TextureFormat format = TextureFormat::Rgba, bool mipmaps = true);
    /// That of a file may have its size alone: the pixels are read when they are needed.
    explicit Texture(Picture picture, TextureFormat format = TextureFormat::Rgba, bool mipmaps = true);
    /// Shows what is drawn into the target, which has to live as long as this.
    explicit Texture(std::shared_ptr<const RenderTarget> target);

    int Width() const;
    int Height() const;
    TextureFormat Format() const { return _format; }

    // Pixels, row by row from the bottom left

    std::vector<Color> GetPixels() const { return GetPixels(0, 0, Width(), Height()); }
    std::vector<Color> GetPixels(int x, int y, int width, int height) const;
    void SetPixels(std::span<const Color> pixels) { SetPixels(0, 0, Width(), Height(), pixels); }
    void SetPixels(int x, int y, int width, int height, std::span<const Color> pixels);
    /// The same as bytes.
    const Picture& GetPicture() const;
    /// Whether they are in memory. Those of a file are dropped when the graphics card has them, and read
    /// again when they are needed.
    bool HasPixels() const { return !_picture.IsEmpty(); }
    /// For a while in which nobody will need them. Those that are not in a file stay.
    void DropPixels();
    /// Has a worker thread read dropped ones, so that nobody waits for them later. Where nothing is drawn,
    /// nobody does.
    void FetchPixels();
    /// Has a worker thread make what the graphics card gets of a picture from a file, for when it will be
    /// copied soon. Nobody should read its pixels meanwhile: they would come from the file again.
    void FetchSizes();
    void SetPicture(int x, int y, const Picture& part);
    /// Copies a rectangle of what was drawn to (x, y); what lies beyond either one's edges is left out.
    void ReadTarget(const RenderTarget& source, int sourceX, int sourceY, int width, int height, int x,
                    int y);
    /// Shows the pixels written since the last call.
    void Apply();
    /// The new pixels are transparent black.
    void Resize(int width, int height);

    // Files

    /// Decodes PNG or JPEG, which gives the texture its size and format. False for bad, missing or too large
    /// pictures; the texture is then as it was.
    bool Load(std::span<const uint8_t> bytes, int largestSide = LargestPictureSide);
    std::vector<uint8_t> ToJpeg(int quality = 75) const { return EncodeJpeg(GetPicture(), quality); }
    std::vector<uint8_t> ToPng() const { return EncodePng(GetPicture()); }

    // Drawing

    /// 1 is off; more keeps surfaces sharp that are seen at a flat angle.
    int AnisoLevel() const { return _anisoLevel; }
    void SetAnisoLevel(int level);
    /// Repeats beyond its edges; otherwise the edge goes on.
    bool Repeats() const { return _repeats; }
    void SetRepeats(bool repeats);

    /// Only so many rows from the bottom are ever shown: a new copy goes without the others. Not for textures
    /// with smaller sizes.
    void SetUsedRows(int count) { _usedRows = count; }

    /// Whether the colours carry their alpha already; so it is with what was drawn into a target.
    bool IsPremultiplied() const { return _isPremultiplied; }
    void SetPremultiplied(bool isPremultiplied) { _isPremultiplied = isPremultiplied; }

    /// A number that no other texture has or had.
    unsigned Identity() const { return _identity; }
    /// Grows with each change of what is shown.
    unsigned Revision() const { return _revision; }
    /// Where the pixels come from; null for a texture with pixels of its own.
    const RenderTarget* Target() const { return _target.get(); }
    /// Binds the graphics card's copy. One that is old or not there yet is made first, without so many of the
    /// largest sizes.
    void Bind(GraphicsDevice& device, int unit, int missingSizes = 0) const;
    /// Whether the graphics card has a copy, old or new.
    bool IsCopied() const { return static_cast<bool>(_copy); }
    /// How many of the largest sizes the copy lacks.
    int MissingSizes() const { return _missingSizes; }
    /// Whether it shows a file just as it is: its pixels can be read again at any time.
    bool IsAsInFile() const { return _revision == 1 && _changes.empty() && !Path().empty(); }
    std::string File() const;
    /// Reads a texture's file, on any thread: all sizes that a graphics card wants, down to a single pixel,
    /// but for so many of the largest.
    static std::vector<Picture> ReadSizes(const std::string& file, int missingSizes);
    /// Replaces the copy by one with these sizes. To be called in each frame until MissingSizes says so: each
    /// time copies a part, and the present copy is shown meanwhile.
    void ReplaceCopy(GraphicsDevice& device, const std::vector<Picture>& sizes, int missingSizes) const;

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
    /// All sizes for the graphics card, but for so many of the largest.
    std::vector<Picture> TakeSizes(int missingSizes) const;
    void Upload(GraphicsDevice& device, int unit, int missingSizes) const;
    /// Binds a copy of that size, whose pixels are yet to come if it is a new one.
    bool MakeCopy(GraphicsDevice& device, int unit, int sizes, int width, int height) const;
    void SetSampling(const GraphicsDevice& device) const;

    struct NextCopy;

    const unsigned _identity = NextIdentity();
    mutable Picture _picture;  // dropped when the graphics card has it, and read again when needed
    mutable std::future<Picture> _fetched;
    mutable std::future<std::vector<Picture>> _fetchedSizes;
    TextureFormat _format;
    bool _mipmaps;
    bool _repeats = false;
    bool _isPremultiplied = false;
    int _anisoLevel = 1;
    int _usedRows = std::numeric_limits<int>::max();
    unsigned _revision = 1;
    std::shared_ptr<const RenderTarget> _target;

    mutable GpuHandle _copy;
    mutable std::shared_ptr<NextCopy> _nextCopy;  // while it is being made
    mutable unsigned _copiedRevision = 0;
    mutable std::array<int, 2> _copiedSize{};  // width and height of its largest size
    mutable int _missingSizes = 0;
    mutable bool _settingsChanged = false;
    mutable std::vector<Part> _changes;  // since the copy was made
};

}  // namespace Engine
