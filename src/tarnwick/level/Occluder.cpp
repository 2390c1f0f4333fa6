#include "tarnwick/level/Occluder.h"

#include "engine/drawing/MeshRenderer.h"
#include "engine/physics/BoxCollider.h"
#include "tarnwick/core/GameLayers.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

FIELDS(Occluder, _isHidden)

void Occluder::WhenCreated() {
    GetObject()->SetLayer(GameLayers::Occluder);
    Ref<BoxCollider> box = GetComponent<BoxCollider>();
    if (!box) box = GetObject()->AddComponent<BoxCollider>();
    box->SetTrigger(true);
    if (const auto renderer = GetComponent<MeshRenderer>()) renderer->SetEnabled(false);
}

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
