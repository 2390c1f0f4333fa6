#pragma once

#include "engine/data/MessageRecord.h"
#include "engine/scene/Transform.h"

namespace Vornhelm::Tarnwick {

/// A pose; also used for offsets in parameters.
struct Vector3PairMessage : Engine::MessageRecord<Vector3PairMessage> {
    RECORD(Vector3PairMessage)
    Engine::Vector3 Position;
    Engine::Vector3 EulerAngles;  // degrees

    static void Exchange(auto& codec, auto& m) { codec(m.Position, m.EulerAngles); }
    Vector3PairMessage Clone() const { return *this; }
};

/// A pose with a scale; also used for offsets in parameters.
struct TransformMessage : Engine::MessageRecord<TransformMessage> {
    RECORD(TransformMessage)
    Engine::Vector3 Position;
    Engine::Vector3 EulerAngles;  // degrees
    Engine::Vector3 Scale;

    /// Takes position and rotation in the world, and the local scale.
    static TransformMessage FromTransform(const Engine::Ref<Engine::Transform>& transform);

    static void Exchange(auto& codec, auto& m) { codec(m.Position, m.EulerAngles, m.Scale); }
    TransformMessage Clone() const { return *this; }
};

struct SmallStateMessage : Engine::MessageRecord<SmallStateMessage> {
    uint8_t Code1 = 0;
    uint8_t Code2 = 0;
    float Value = 0;
    bool Flag = false;

    static void Exchange(auto& codec, auto& m) {
        codec(Engine::Packed(m.Code1), Engine::Packed(m.Code2), m.Value, m.Flag);
    }
};

}  // namespace Vornhelm::Tarnwick
