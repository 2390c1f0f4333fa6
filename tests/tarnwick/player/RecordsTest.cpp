#include "tarnwick/core/GameFixture.h"
#include "tarnwick/player/animation/AnimationSnapshot.h"
#include "tarnwick/player/hit/HitData.h"
#include "tarnwick/player/movement/MovementSnapshot.h"

using namespace Vornhelm::Tarnwick;
using namespace Vornhelm::Tarnwick::Player;
using Animation::AnimationSnapshot;
using Animation::AnimatorLayerState;
using Hit::HitData;
using Hit::HitMessage;
using Movement::MovementEvent;
using Movement::MovementEventKind;
using Movement::MovementSnapshot;

namespace {

HitMessage MakeHit(BipedMap::Bone bone, int damage) {
    HitMessage hit;
    hit.Origin = {1, 2, 3};
    hit.Point = {4, 5, 6};
    hit.Bone = bone;
    hit.Damage = damage;
    return hit;
}

HitData MakeHits(std::vector<HitMessage> hits) {
    HitData data;
    data.WeaponId = Inventory::WeaponId::Bomb;
    data.BoneHits = std::move(hits);
    return data;
}

}  // namespace

// Other players' clients read these bytes.

TEST(PlayerRecords, HitsHaveAFixedFormat) {
    const struct {
        int damage;
        size_t size;
    } cases[] = {{27, 60}, {240, 60}, {241, 61}, {300, 61}};
    for (const auto& [damage, size] : cases) {
        const Bytes bytes = WriteMessage(MakeHits({MakeHit(BipedMap::Bone::LeftHand, damage)}));
        EXPECT_EQ(bytes.size(), size) << damage;
        EXPECT_EQ(Bytes(bytes.begin() + 24, bytes.begin() + 28), (Bytes{0x64, 0, 0, 0}));
        // Anything after the message is ignored.
        Bytes padded = bytes;
        padded.resize(200);
        const auto read = ReadMessage<HitData>(padded);
        ASSERT_EQ(read.BoneHits.size(), 1u);
        EXPECT_EQ(read.FirstHit().Damage, damage);
        EXPECT_EQ(read.FirstHit().Bone, BipedMap::Bone::LeftHand);
        EXPECT_EQ(read.FirstHit().Point, Vector3(4, 5, 6));
        EXPECT_EQ(read.FirstHit().Origin, Vector3::Zero) << "the origin was sent with each bone";
    }
    EXPECT_EQ(ReadMessage<HitMessage>(WriteMessage(MakeHit(BipedMap::Bone::Head, 1))).Origin,
              Vector3(1, 2, 3));
    EXPECT_TRUE(ReadMessage<HitData>(WriteMessage(MakeHits({}))).BoneHits.empty());
    EXPECT_THROW(HitData().FirstHit(), IndexOutOfRangeError);
}

TEST(PlayerRecords, ImpossibleHitsAreRefused) {
    EXPECT_THROW(ReadMessage<HitData>(WriteMessage(MakeHits({MakeHit(BipedMap::Bone(21), 5)}))),
                 OutOfRangeError);
    EXPECT_THROW(ReadMessage<HitData>(WriteMessage(MakeHits({MakeHit(BipedMap::Bone(-1), 5)}))),
                 OutOfRangeError);
    EXPECT_THROW(ReadMessage<HitData>(WriteMessage(MakeHits({MakeHit(BipedMap::Bone::Hip, -5)}))),
                 OutOfRangeError);
    std::vector<HitMessage> pushes(100, MakeHit(BipedMap::Bone::Hip, 5));
    for (HitMessage& push : pushes) push.Impulse = 20;
    EXPECT_THROW(ReadMessage<HitData>(WriteMessage(MakeHits(pushes))), OutOfRangeError);
    Bytes tooMany = WriteMessage(MakeHits({}));
    tooMany[32] = 0xFF;  // the count
    EXPECT_THROW(ReadMessage<HitData>(tooMany), OutOfRangeError);
}

TEST(PlayerRecords, MovementHasAFixedFormat) {
    MovementSnapshot snapshot;
    snapshot.Time = 7;
    snapshot.Position = {1, 0, 0};
    snapshot.ModelEuler = {0, 90, 0};
    snapshot.State = Movement::MovementStateId::Crouch;
    EXPECT_EQ(WriteMessage(snapshot).size(), 42u) << "the format has changed";
    EXPECT_EQ(WriteMessage(snapshot)[36], 4);

    MovementEvent landed;
    landed.Kind = uint8_t(MovementEventKind::Landed);
    landed.Time = 6.5f;
    landed.Data.Value = 0.25f;
    snapshot.Events = std::make_shared<Movement::MovementEvents>(3, landed);
    const Bytes bytes = WriteMessage(snapshot);
    EXPECT_EQ(bytes.size(), 42u + 3 * 9);

    MovementSnapshot read;
    read.Time = 8;
    const auto before = read.Events;
    MessageReader reader(bytes);
    read.Deserialize(reader);
    EXPECT_EQ(read.Time, 8);
    EXPECT_EQ(read.ModelEuler.y, 90);
    ASSERT_EQ(read.Events->size(), 3u);
    EXPECT_EQ(read.Events->back().Data.Value, 0.25f);
    EXPECT_NE(read.Events, before) << "reading has overwritten events that may still be replayed";
}

TEST(PlayerRecords, AnimatorStatesHaveAFixedFormat) {
    EXPECT_EQ(WriteMessage(AnimationSnapshot()), (Bytes{0, 0}));

    const std::pair<float, float> times[] = {{2.3456f, 0.345f}, {-0.5f, -0.5f}, {3, 0}};
    for (const auto& [sent, received] : times) {
        AnimatorLayerState layer;
        layer.NormalizedTime = sent;
        EXPECT_EQ(WriteMessage(layer).size(), 15u);
        EXPECT_FLOAT_EQ(ReadMessage<AnimatorLayerState>(WriteMessage(layer)).NormalizedTime, received);
    }

    AnimationSnapshot snapshot;
    snapshot.State.Floats = {0.5f, 1.2345f, -0.0019f, 40};
    snapshot.State.Layers.resize(2);
    snapshot.State.Layers[1].StateHash = -7;
    snapshot.State.Layers[1].InTransition = true;
    snapshot.State.Layers[1].TransitionDuration = 0.15f;
    const Bytes bytes = WriteMessage(snapshot);
    EXPECT_EQ(bytes.size(), 2u + 4 * 2 + 15 + 23);

    AnimationSnapshot read;
    read.Time = 12;
    MessageReader reader(bytes);
    read.Deserialize(reader);
    const float floats[] = {0.5f, 1.234f, -0.001f, -25.536f};
    for (size_t i = 0; i < 4; i++) EXPECT_FLOAT_EQ(read.State.Floats[i], floats[i]);
    ASSERT_EQ(read.State.Layers.size(), 2u);
    const AnimatorLayerState& layer = read.State.Layers[1];
    EXPECT_EQ(layer.StateHash, -7);
    EXPECT_FLOAT_EQ(layer.TransitionDuration, 0.15f);
    EXPECT_EQ(layer.Time, 12);
    EXPECT_EQ(layer.Layer, 1);
}

TEST(PlayerRecords, SmallRecordsTakeOnlyTheBytesThatTheyNeed) {
    Movement::MovementStatePair pair;
    pair.Previous = Movement::MovementStateId::Crouch;
    EXPECT_EQ(WriteMessage(pair), (Bytes{2, 4}));
    EXPECT_EQ(ReadMessage<Movement::MovementStatePair>(Bytes{2, 4}).Previous,
              Movement::MovementStateId::Crouch);
    EXPECT_EQ(WriteMessage(Movement::MovementInput()).size(), 10u);
    EXPECT_EQ(WriteMessage(Hit::SurfaceHit()).size(), 28u);
}
