#include "tarnwick/core/Messages.h"

namespace Vornhelm::Tarnwick {

FIELDS(Vector3PairMessage, Position, EulerAngles)
FIELDS(TransformMessage, Position, EulerAngles, Scale)

void Vector3PairMessage::Serialize(Engine::MessageWriter& writer) const {
    writer.WriteVector3(Position);
    writer.WriteVector3(EulerAngles);
}
void Vector3PairMessage::Deserialize(Engine::MessageReader& reader) {
    Position = reader.ReadVector3();
    EulerAngles = reader.ReadVector3();
}

TransformMessage TransformMessage::FromTransform(const Engine::Ref<Engine::Transform>& transform) {
    TransformMessage message;
    message.Position = transform->Position();
    message.EulerAngles = transform->EulerAngles();
    message.Scale = transform->LocalScale();
    return message;
}
void TransformMessage::Serialize(Engine::MessageWriter& writer) const {
    writer.WriteVector3(Position);
    writer.WriteVector3(EulerAngles);
    writer.WriteVector3(Scale);
}
void TransformMessage::Deserialize(Engine::MessageReader& reader) {
    Position = reader.ReadVector3();
    EulerAngles = reader.ReadVector3();
    Scale = reader.ReadVector3();
}

void SmallStateMessage::Serialize(Engine::MessageWriter& writer) const {
    writer.WritePacked(Code1);
    writer.WritePacked(Code2);
    writer.WriteFloat(Value);
    writer.WriteBool(Flag);
}
void SmallStateMessage::Deserialize(Engine::MessageReader& reader) {
    Code1 = uint8_t(reader.ReadPacked());
    Code2 = uint8_t(reader.ReadPacked());
    Value = reader.ReadFloat();
    Flag = reader.ReadBool();
}

}  // namespace Vornhelm::Tarnwick
