#pragma once

namespace Engine {

/// How much detail the machine is asked for. The game sets it from the player's choice.
struct Quality {
    /// The finest level of detail that models may show: 0 the finest, up to 3.
    int maximumLevelOfDetail = 0;
    /// How many of the largest sizes of each texture are left out.
    int textureLimit = 0;

    static Quality& Current() {
        static Quality& quality = *new Quality;
        return quality;
    }
};

}  // namespace Engine
