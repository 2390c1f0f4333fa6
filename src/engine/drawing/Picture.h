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

/// Converts a value from 0 to 1 to a byte from 0 to 255.
inline uint8_t ToByte(float part) {
    return static_cast<uint8_t>(std::lround(Clamp01(part) * 255));
}

/// Returns the picture at half its width and height. Each pixel is the mean of four; colours are weighted by
/// alpha.
Picture Halve(const Picture& picture);

/// The largest side of a picture that is decoded. Larger ones are rejected before memory for their pixels is
/// allocated, because other players send pictures.
inline constexpr int LargestPictureSide = 8192;

/// Decodes PNG or JPEG. Returns false and leaves `picture` unchanged if the data cannot be decoded or if the
/// picture is larger than the limit.
bool DecodePicture(std::span<const uint8_t> bytes, Picture& picture, int largestSide = LargestPictureSide);

std::vector<uint8_t> EncodePng(const Picture& picture);
/// Quality is 1 to 100. Alpha is dropped.
std::vector<uint8_t> EncodeJpeg(const Picture& picture, int quality = 75);

/// Reads a PNG or JPEG file. Throws ResourceNotFoundError if it is missing or unreadable.
Picture ReadPictureFile(const std::string& path);
/// Reads only the size of a picture, without its pixels.
Picture ReadPictureSize(const std::string& path);
void WritePictureFile(const std::string& path, const Picture& picture);

}  // namespace Engine
