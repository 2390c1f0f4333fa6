#include "tarnwick/core/SkinnedMeshLodGroup.h"

#include "engine/system/Quality.h"
#include "tarnwick/core/Trash.h"

namespace Vornhelm::Tarnwick {

FIELDS(SkinnedMeshLodGroup, _skinnedMeshLods, _skinnedMeshRenderers)

void SkinnedMeshLodGroup::WhenCreated() {
    Super::WhenCreated();
    for (const Ref<Transform>& level : _skinnedMeshLods) Trash::Instance()->Park(level);
    SetLevel(Quality::Current().maximumLevelOfDetail);
}

void SkinnedMeshLodGroup::SwitchToLevel(int level) {
    Trash::Instance()->Park(_skinnedMeshLods.at(size_t(CurrentLevel())));
    Trash::Instance()->Restore(_skinnedMeshLods.at(size_t(level)), GetTransform());
}
void SkinnedMeshLodGroup::StoreLevel(int level) {
    Super::StoreLevel(level);
    SetVisible(_visible);
}

void SkinnedMeshLodGroup::SetVisible(bool isVisible) {
    _visible = isVisible;
    CurrentRenderer()->SetEnabled(isVisible);
}

const Ref<SkinnedMeshRenderer>& SkinnedMeshLodGroup::CurrentRenderer() const {
    return _skinnedMeshRenderers.at(size_t(CurrentLevel()));
}

}  // namespace Vornhelm::Tarnwick
