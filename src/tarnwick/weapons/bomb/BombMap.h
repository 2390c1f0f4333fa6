#pragma once

#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// What the bomb's model consists of beside the parts that every weapon has.
class BombMap : public Component {
    REFLECTED(BombMap, Component)

  public:
    void SetLayer(int layer);

  private:
    std::vector<Ref<MeshRenderer>> _renderers;
    Ref<MeshRenderer> _extraRendererA, _extraRendererB;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
