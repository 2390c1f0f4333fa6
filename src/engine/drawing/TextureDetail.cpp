#include "engine/drawing/TextureDetail.h"

#include <algorithm>
#include <atomic>
#include <limits>

#include "engine/runtime/Journal.h"
#include "engine/runtime/ThreadPool.h"

namespace Engine {

namespace {

/// The minimum size in pixels of an unseen texture: enough for the few frames until the rest is loaded.
constexpr int UnseenSide = 256;
/// Smaller textures are not worth the effort.
constexpr int SmallestSide = 1000;
constexpr int NotNeeded = std::numeric_limits<int>::max();

}  // namespace

struct TextureDetail::Reading {
    int missingMips;
    std::vector<Picture> mips;
    std::atomic<bool> isDone = false;
};

int TextureDetail::MissingMipsWhileUnseen(const Texture& texture) {
    const int side = std::min(texture.Width(), texture.Height());
    int missing = 0;
    while (side >= SmallestSide && side >> (missing + 1) >= UnseenSide) missing++;
    return missing;
}

void TextureDetail::MarkSeen(const std::shared_ptr<const Texture>& texture, int missingMips) {
    if (!texture || !texture->MatchesFile()) return;
    Use& use =
        _uses.try_emplace(texture->Identity(), Use{texture, NotNeeded, NotNeeded, nullptr}).first->second;
    use.missing = std::min(use.missing, missingMips);
}

void TextureDetail::Update(GraphicsDevice& device) {
    std::erase_if(_uses, [](const auto& use) { return use.second.texture.expired(); });
    if (const auto now = Clock::now(); now - _periodStart > _keepTime) {
        _periodStart = now;
        for (auto& [identity, use] : _uses) use.missingEarlier = std::exchange(use.missing, NotNeeded);
    }
    bool isCopied = false;  // at most a part of one texture per frame
    bool isBusy = std::ranges::any_of(
        _uses, [](const auto& use) { return use.second.reading && !use.second.reading->isDone; });
    for (auto& [identity, use] : _uses) {
        const auto texture = use.texture.lock();
        // Textures that could not be read stay as they are.
        if (use.reading && use.reading->isDone && !use.reading->mips.empty() && !isCopied) {
            isCopied = true;
            texture->ReplaceCopy(device, use.reading->mips, use.reading->missingMips);
            if (!texture->MatchesFile() || texture->MissingMips() == use.reading->missingMips)
                use.reading = nullptr;
        }
        if (use.reading || !texture->IsCopied() || !texture->MatchesFile()) continue;
        const int needed = std::min(use.missing, use.missingEarlier), present = texture->MissingMips();
        const int unseen = MissingMipsWhileUnseen(*texture);
        const int wanted = needed < unseen ? needed : std::max(unseen, present);
        // Freeing mip levels is not urgent.
        if (wanted < present || (wanted > present && !isBusy)) {
            isBusy = true;
            use.reading = Read(texture->File(), wanted);
        }
    }
}

bool TextureDetail::IsBusy() const {
    return std::ranges::any_of(_uses, [](const auto& use) {
        const Reading* const reading = use.second.reading.get();
        return reading && !(reading->isDone && reading->mips.empty());  // empty if it has failed
    });
}

std::shared_ptr<TextureDetail::Reading> TextureDetail::Read(const std::string& file, int missingMips) {
    const auto reading = std::make_shared<Reading>(missingMips);
    ThreadPool::Queue([reading, file] {
        Guard("reading " + file, [&] { reading->mips = Texture::ReadMips(file, reading->missingMips); });
        reading->isDone = true;
    });
    return reading;
}

}  // namespace Engine
