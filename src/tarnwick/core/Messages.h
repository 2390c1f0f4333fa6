#pragma once

#include "engine/data/Message.h"
#include "engine/scene/Transform.h"

namespace Vornhelm::Tarnwick {

/// A pose; also for offsets in parameters.
struct Vector3PairMessage : Engine::MessageBase {
    RECORD(Vector3PairMessage)
    Engine::Vector3 Position;
    Engine::Vector3 EulerAngles;  // degrees

    void Serialize(Engine::MessageWriter& writer) const override;
    void Deserialize(Engine::MessageReader& reader) override;
    Vector3PairMessage Clone() const { return *this; }
};

/// A pose with a scale; also for offsets in parameters.
struct TransformMessage : Engine::MessageBase {
    RECORD(TransformMessage)
    Engine::Vector3 Position;
    Engine::Vector3 EulerAngles;  // degrees
    Engine::Vector3 Scale;

    /// Place and rotation in the world, and the local scale.
    static TransformMessage FromTransform(const Engine::Ref<Engine::Transform>& transform);

    void Serialize(Engine::MessageWriter& writer) const override;
    void Deserialize(Engine::MessageReader& reader) override;
    TransformMessage Clone() const { return *this; }
};

struct SmallStateMessage : Engine::MessageBase {
    uint8_t Code1 = 0;
    uint8_t Code2 = 0;
    float Value = 0;
    bool Flag = false;

    void Serialize(Engine::MessageWriter& writer) const override;
    void Deserialize(Engine::MessageReader& reader) override;
};

}  // namespace Vornhelm::Tarnwick
