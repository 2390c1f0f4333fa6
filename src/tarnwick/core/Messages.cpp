#include "tarnwick/core/Messages.h"

namespace Vornhelm::Tarnwick {

FIELDS(Vector3PairMessage, Position, EulerAngles)
FIELDS(TransformMessage, Position, EulerAngles, Scale)

TransformMessage TransformMessage::FromTransform(const Engine::Ref<Engine::Transform>& transform) {
    TransformMessage message;
    message.Position = transform->Position();
    message.EulerAngles = transform->EulerAngles();
    message.Scale = transform->LocalScale();
    return message;
}

}  // namespace Vornhelm::Tarnwick
