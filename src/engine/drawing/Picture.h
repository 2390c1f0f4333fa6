#pragma once

#include <cmath>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Numbers.h"

namespace Engine {

/// Pixels in memory: four bytes each (red, green, blue, alpha), rows from the bottom up.
struct Picture {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Picture() = default;
    Picture(int w, int h) : width(w), height(h), pixels(static_cast<size_t>(w) * h * 4) {}

    bool IsEmpty() const { return pixels.empty(); }
    uint8_t* At(int x, int y) { return &pixels[(static_cast<size_t>(y) * width + x) * 4]; }
    const uint8_t* At(int x, int y) const { return &pixels[(static_cast<size_t>(y) * width + x) * 4]; }
};

/// A part of 1 as pixels hold it.
inline uint8_t ToByte(float part) {
    return static_cast<uint8_t>(std::lround(Clamp01(part) * 255));
}

/// Half as wide and high, each pixel the mean of four; colours count by their alpha.
Picture Halve(const Picture& picture);

/// The largest side of a picture that is decoded. Others are refused before any memory is taken for them,
/// because pictures also come from other players.
inline constexpr int LargestPictureSide = 8192;

/// Decodes PNG or JPEG. False for anything else, for damaged data and for a picture larger than the limit;
/// `picture` is then as it was.
bool DecodePicture(std::span<const uint8_t> bytes, Picture& picture, int largestSide = LargestPictureSide);

std::vector<uint8_t> EncodePng(const Picture& picture);
/// Quality is 1 to 100. Alpha is dropped.
std::vector<uint8_t> EncodeJpeg(const Picture& picture, int quality = 75);

/// The same for files. Reading raises resource-not-found for a missing or unreadable one.
Picture ReadPictureFile(const std::string& path);
/// Only how large it is, without its pixels.
Picture ReadPictureSize(const std::string& path);
void WritePictureFile(const std::string& path, const Picture& picture);

}  // namespace Engine
