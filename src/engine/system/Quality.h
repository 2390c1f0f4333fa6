#pragma once

namespace Engine {

/// How much detail the game shows. The game sets it from the player's choice.
struct Quality {
    /// The finest level of detail that models may show: 0 (full detail) to 3.
    int maximumLevelOfDetail = 0;
    /// How many of the largest mip levels of each texture are left out, except on canvases.
    int textureLimit = 0;

    static Quality& Current() {
        static Quality& quality = *new Quality;
        return quality;
    }
};

}  // namespace Engine
