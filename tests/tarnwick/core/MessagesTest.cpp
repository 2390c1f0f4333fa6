#include "engine/canvas/CanvasFixture.h"
#include "tarnwick/core/Messages.h"
#include "tarnwick/core/TouchInfo.h"

namespace Vornhelm::Tarnwick {
namespace {

using namespace Engine;

TEST(MessagesTest, HaveAFixedFormat) {
    Vector3PairMessage pair;
    pair.Position = {1, 2, 3};
    pair.EulerAngles = {0, 90, 0};
    const Bytes bytes = WriteMessage(pair);
    ASSERT_EQ(bytes.size(), 24u);
    EXPECT_EQ(Bytes(bytes.begin(), bytes.begin() + 4), (Bytes{0, 0, 0x80, 0x3F}));
    EXPECT_EQ(ReadMessage<Vector3PairMessage>(bytes).EulerAngles, Vector3(0, 90, 0));
    EXPECT_THROW(ReadMessage<TransformMessage>(bytes), OutOfRangeError);

    SmallStateMessage state;
    state.Code1 = 240;
    state.Code2 = 241;
    state.Value = 0.5f;
    EXPECT_EQ(WriteMessage(state), (Bytes{240, 241, 1, 0, 0, 0, 0x3F, 0}));
    const auto read = ReadMessage<SmallStateMessage>(Bytes{240, 241, 1, 0, 0, 0, 0x3F, 2});
    EXPECT_EQ(read.Code2, 241);
    EXPECT_EQ(read.Value, 0.5f);
    EXPECT_FALSE(read.Flag);  // only 1 means true
}

using TouchInfoTest = CanvasTest;

TEST_F(TouchInfoTest, TheScreenIsMappedToTheArea) {
    TouchInfo touch;
    touch.Area = AddRectangle("Area", {100, 100, 400, 200});
    touch.Position = {960, 270, 0};
    EXPECT_EQ(touch.LocalPosition(), Vector3(400, 100, 0));
    touch.Area->SetPivot({0.5f, 0.5f});
    EXPECT_EQ(touch.LocalPosition(), Vector3(200, 0, 0));
}

}  // namespace
}  // namespace Vornhelm::Tarnwick
