#include "tarnwick/weapons/bomb/BombMap.h"

namespace Vornhelm::Tarnwick::Inventory::Bomb {

FIELDS(BombMap, _renderers, _extraRendererA, _extraRendererB)

void BombMap::SetLayer(int layer) {
    for (const Ref<MeshRenderer>& renderer : _renderers) renderer->GetObject()->SetLayer(layer);
    for (const Ref<MeshRenderer>& renderer : {_extraRendererA, _extraRendererB}) {
        if (renderer) renderer->GetObject()->SetLayer(layer);
    }
}

}  // namespace Vornhelm::Tarnwick::Inventory::Bomb
