#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine {

/// Further things for a camera to draw, after all that is opaque and before what shines through. Add it to a
/// camera once and fill it before each frame that needs it.
class CommandList {
  public:
    struct Command {
        Ref<Renderer> renderer;
        AssetRef<Material> material;
    };

    void Clear() { _commands.clear(); }
    /// Draws what a renderer shows a second time with another material, also while the renderer is disabled.
    void DrawRenderer(const Ref<Renderer>& renderer, const AssetRef<Material>& material) {
        _commands.push_back({renderer, material});
    }
    const std::vector<Command>& Commands() const { return _commands; }

  private:
    std::vector<Command> _commands;
};

}  // namespace Engine
