#include "engine/drawing/GraphicsDevice.h"

#include <gtest/gtest.h>

#include "engine/runtime/Error.h"

using namespace Engine;

TEST(GraphicsDevice, DrawsWithoutADisplay) {
    GraphicsDevice device(64, 32);
    EXPECT_EQ(GraphicsDevice::Current(), &device);
    device.SetTarget(device.Screen());
    device.ClearColour(1, 0, 0, 1);
    device.SetScissor(0, 0, 32, 16);
    device.ClearColour(0, 0, 1, 1);
    device.ClearScissor();
    const Picture picture = device.Screen().Read();
    EXPECT_EQ(picture.At(0, 0)[2], 255) << "the rows do not go from the bottom up";
    EXPECT_EQ(picture.At(0, 31)[0], 255);
    EXPECT_EQ(device.Screen().Read(31, 15, 2, 2).At(0, 0)[2], 255);
    EXPECT_THROW(device.Screen().Read(40, 0, 32, 32), OutOfRangeError);
}

TEST(GraphicsDevice, ReportsShaderAndDriverErrors) {
    std::vector<std::string> errors;
    GraphicsDevice::SetErrorHandler([&](const std::string& text) { errors.push_back(text); });
    GraphicsDevice device(8, 8);
    EXPECT_THROW(GpuProgram("void main() { gl_Position = vec4(0); }", "void main() { nonsense; }"),
                 InvalidOperationError);
    errors.clear();
    device.SetScissor(0, 0, -1, -1);
    EXPECT_EQ(errors.size(), 1u);
}

TEST(GraphicsDevice, ObjectsCanOutliveIt) {
    GpuHandle old;
    {
        GraphicsDevice device(8, 8);
        old = GpuHandle(GpuHandle::Kind::Texture);
        EXPECT_TRUE(old);
    }
    EXPECT_FALSE(old);
    EXPECT_THROW(GpuHandle{GpuHandle::Kind::Texture}, InvalidOperationError);
    GraphicsDevice next(8, 8);
    EXPECT_FALSE(old) << "the old handle passes for an object of the new device";
}
