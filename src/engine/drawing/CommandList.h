#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine {

/// Additional things for a camera to draw, after everything opaque and before everything transparent. Add the
/// list to a camera once. Its commands are drawn in every frame until they are cleared.
class CommandList {
  public:
    struct Command {
        Ref<Renderer> renderer;
        AssetRef<Material> material;
    };

    void Clear() { _commands.clear(); }
    /// Draws a renderer's meshes again, with a different material, even while the renderer is disabled.
    void DrawRenderer(const Ref<Renderer>& renderer, const AssetRef<Material>& material) {
        _commands.push_back({renderer, material});
    }
    const std::vector<Command>& Commands() const { return _commands; }

  private:
    std::vector<Command> _commands;
};

}  // namespace Engine
