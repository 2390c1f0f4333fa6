#include "tarnwick/occlusion/ObjectOccludee.h"

#include "tarnwick/occlusion/IOcclusionReceiver.h"
#include "tarnwick/occlusion/OcclusionControl.h"

namespace Vornhelm::Tarnwick::Occlusion::Dynamic {

FIELDS(ObjectOccludee)

void ObjectOccludee::ResetState() {
    _receivers = GetComponents<IOcclusionReceiver>();
    OnReturnToPool();
}

void ObjectOccludee::Initialize(bool isTested) {
    _isTested = isTested;
    _state = isTested ? OcclusionState::None : OcclusionState::Visible;
    if (isTested) OcclusionControl::Instance()->Test(this);
}

void ObjectOccludee::OnReturnToPool() {
    _state = OcclusionState::None;
    _isTested = false;
}

void ObjectOccludee::SetVisible(bool isVisible) {
    const OcclusionState state = isVisible ? OcclusionState::Visible : OcclusionState::Invisible;
    if (_state == state) return;
    _state = state;
    if (isVisible) {
        for (const auto& receiver : _receivers) receiver->OnOcclusionBecameVisible();
        for (const auto& receiver : _receivers) receiver->OnOcclusionPostBecameVisible();
    } else {
        for (const auto& receiver : _receivers) receiver->OnOcclusionBecameInvisible();
    }
}

}  // namespace Vornhelm::Tarnwick::Occlusion::Dynamic
