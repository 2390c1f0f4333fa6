#pragma once

#include "engine/drawing/MeshRenderer.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

/// The parts of the bomb's model that other weapons do not have.
class BombMap : public Component {
    REFLECTED(BombMap, Component)

  public:
    void SetLayer(int layer);

  private:
    std::vector<Ref<MeshRenderer>> _renderers;
    Ref<MeshRenderer> _extraRendererA, _extraRendererB;
};

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
