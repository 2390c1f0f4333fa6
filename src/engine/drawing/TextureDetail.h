#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <string>

#include "engine/drawing/Texture.h"

namespace Engine {

/// Lets the graphics card hold only those sizes of textures that are seen.
///
/// A match prepares the textures of all weapons and soldiers, but few of them are seen from nearby. So it
/// copies their smaller sizes alone. When something is drawn that shows more, a worker thread reads the file
/// again, and a few frames later the whole texture is there. What nobody has needed for a while is given back
/// the same way. So it is with pictures on canvases that fill a screen.
class TextureDetail {
  public:
    /// A texture keeps for at least so long what was needed of it.
    explicit TextureDetail(std::chrono::milliseconds patience = std::chrono::seconds(10))
        : _patience(patience) {}

    /// How many of its largest sizes a texture lacks while it is not seen.
    static int MissingUnseen(const Texture& texture);

    /// In this frame the texture is seen as well without so many of its largest sizes, but not without more.
    void Need(const std::shared_ptr<const Texture>& texture, int missingSizes);
    /// Call once a frame.
    void Update(GraphicsDevice& device);
    /// Whether a texture will soon look otherwise.
    bool IsBusy() const;

  private:
    struct Reading;
    struct Use {
        std::weak_ptr<const Texture> texture;
        int missing;         // the least that was named lately
        int missingEarlier;  // and in the time before that
        std::shared_ptr<Reading> reading;
    };
    using Clock = std::chrono::steady_clock;

    static std::shared_ptr<Reading> Read(const std::string& file, int missingSizes);

    const std::chrono::milliseconds _patience;
    std::map<unsigned, Use> _uses;  // by the textures' identity
    Clock::time_point _lately = Clock::now();
};

}  // namespace Engine
