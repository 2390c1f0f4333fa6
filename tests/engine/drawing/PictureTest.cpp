#include "engine/drawing/Picture.h"

#include <gtest/gtest.h>

#include "engine/runtime/Error.h"

using namespace Engine;

namespace {

/// Red at the bottom, blue at the top; the top right pixel is half-transparent green.
Picture Sample(int width = 16, int height = 8) {
    Picture picture(width, height);
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            uint8_t* pixel = picture.At(x, y);
            pixel[y < height / 2 ? 0 : 2] = 250;
            pixel[3] = 255;
        }
    }
    uint8_t* corner = picture.At(width - 1, height - 1);
    corner[1] = 200, corner[2] = 0, corner[3] = 128;
    return picture;
}

}  // namespace

TEST(Picture, PngKeepsEveryPixel) {
    Picture read;
    ASSERT_TRUE(DecodePicture(EncodePng(Sample()), read));
    EXPECT_EQ(read.width, 16);
    EXPECT_EQ(read.height, 8);
    EXPECT_EQ(read.pixels, Sample().pixels);
}

TEST(Picture, JpegKeepsTheColoursAndRespectsTheQuality) {
    Picture read;
    ASSERT_TRUE(DecodePicture(EncodeJpeg(Sample()), read));
    EXPECT_GT(read.At(2, 0)[0], 200) << "the bottom is not red";
    EXPECT_GT(read.At(2, 7)[2], 200) << "the top is not blue";
    EXPECT_EQ(read.At(0, 0)[3], 255);
    EXPECT_LT(EncodeJpeg(Sample(64, 64), 10).size(), EncodeJpeg(Sample(64, 64), 95).size());
}

TEST(Picture, RejectedDataLeavesTheTargetUnchanged) {
    const auto png = EncodePng(Sample());
    const auto jpeg = EncodeJpeg(Sample(64, 64));
    auto damaged = png;
    damaged[damaged.size() / 2] ^= 0xff;
    const std::vector<std::vector<uint8_t>> refused = {
        {},
        {0xff, 0xd8},
        std::vector<uint8_t>(100, 7),
        {png.begin(), png.begin() + 40},
        damaged,
        {jpeg.begin(), jpeg.begin() + 20},
        {jpeg.begin(), jpeg.end() - 200},
    };
    for (size_t i = 0; i < refused.size(); i++) {
        Picture target = Sample(4, 4);
        EXPECT_FALSE(DecodePicture(refused[i], target)) << "case " << i;
        EXPECT_EQ(target.pixels, Sample(4, 4).pixels) << "case " << i;
    }
    Picture target = Sample(4, 4);
    EXPECT_FALSE(DecodePicture(png, target, 15)) << "a picture wider than allowed was decoded";
    EXPECT_FALSE(DecodePicture(jpeg, target, 63)) << "a picture wider than allowed was decoded";
    EXPECT_EQ(target.width, 4);
}
