#pragma once

#include <chrono>
#include <map>
#include <memory>
#include <string>

#include "engine/drawing/Texture.h"

namespace Engine {

/// Keeps the largest mip levels of large textures on the graphics card only while they are needed.
///
/// A match prepares the textures of all weapons and soldiers, but few of them are seen up close. Only their
/// smaller mip levels are copied at first. When something is drawn that needs more, a worker thread reads the
/// file again, and the larger levels are available a few frames later. Those that have not been needed for a
/// while are freed in the same way. Large canvas pictures are copied completely at first, and lose their
/// largest levels when they have not been shown for a while.
class TextureDetail {
  public:
    /// `keepTime` is the minimum time for which a texture keeps the mip levels that were needed.
    explicit TextureDetail(std::chrono::milliseconds keepTime = std::chrono::seconds(10))
        : _keepTime(keepTime) {}

    /// Returns how many of its largest mip levels a texture lacks while it is not seen.
    static int MissingMipsWhileUnseen(const Texture& texture);

    /// Call this when a texture is seen, with the number of largest mip levels that make no difference in
    /// this frame.
    void MarkSeen(const std::shared_ptr<const Texture>& texture, int missingMips);
    /// Call once a frame.
    void Update(GraphicsDevice& device);
    /// Whether a texture may soon look different.
    bool IsBusy() const;

  private:
    struct Reading;
    struct Use {
        std::weak_ptr<const Texture> texture;
        int missing;         // the smallest number given in the current period
        int missingEarlier;  // the same for the previous period
        std::shared_ptr<Reading> reading;
    };
    using Clock = std::chrono::steady_clock;

    static std::shared_ptr<Reading> Read(const std::string& file, int missingMips);

    const std::chrono::milliseconds _keepTime;
    std::map<unsigned, Use> _uses;  // by the textures' identity
    Clock::time_point _periodStart = Clock::now();
};

}  // namespace Engine
