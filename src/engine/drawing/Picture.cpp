#include "engine/drawing/Picture.h"

// jpeglib.h needs the types of stdio.h.
#include <cstdio>
//
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <csetjmp>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <memory>

#include "engine/data/Files.h"
#include "engine/runtime/Error.h"

namespace Engine {

namespace {

bool IsSizeAllowed(uint32_t width, uint32_t height, int largestSide) {
    const auto limit = static_cast<uint32_t>(largestSide);
    return width > 0 && height > 0 && width <= limit && height <= limit;
}

bool DecodePng(std::span<const uint8_t> bytes, Picture& picture, int largestSide) {
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return false;
    if (!IsSizeAllowed(image.width, image.height, largestSide)) {
        png_image_free(&image);
        return false;
    }
    image.format = PNG_FORMAT_RGBA;
    Picture decoded(static_cast<int>(image.width), static_cast<int>(image.height));
    // A negative row stride means that rows go from the bottom up.
    if (!png_image_finish_read(&image, nullptr, decoded.pixels.data(), -decoded.width * 4, nullptr))
        return false;
    picture = std::move(decoded);
    return true;
}

// The JPEG library reports errors with a callback that must not return. Exceptions cannot pass through its C
// code, so the callback uses longjmp. Anything with a destructor must live outside the functions that are
// jumped out of.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf back;

    jpeg_error_mgr* Prepare() {
        jpeg_std_error(this);
        error_exit = [](j_common_ptr info) { std::longjmp(static_cast<JpegErrors*>(info->err)->back, 1); };
        output_message = [](j_common_ptr) {};
        emit_message = [](j_common_ptr info, int level) {
            const int code = info->err->msg_code;
            // Otherwise, the library would fill missing data with grey.
            if (level < 0 && (code == JWRN_JPEG_EOF || code == JWRN_HIT_MARKER)) info->err->error_exit(info);
        };
        return this;
    }
};

bool DecodeJpegInto(std::span<const uint8_t> bytes, Picture& decoded, int largestSide) {
    JpegErrors errors;
    jpeg_decompress_struct info = {};
    info.err = errors.Prepare();
    if (setjmp(errors.back)) {
        jpeg_destroy_decompress(&info);
        return false;
    }
    jpeg_create_decompress(&info);
    jpeg_mem_src(&info, bytes.data(), bytes.size());
    jpeg_read_header(&info, TRUE);
    if (!IsSizeAllowed(info.image_width, info.image_height, largestSide))
        info.err->error_exit(reinterpret_cast<j_common_ptr>(&info));
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    decoded.width = static_cast<int>(info.output_width);
    decoded.height = static_cast<int>(info.output_height);
    decoded.pixels.resize(static_cast<size_t>(decoded.width) * decoded.height * 4);
    while (info.output_scanline < info.output_height) {
        JSAMPROW row = decoded.At(0, decoded.height - 1 - static_cast<int>(info.output_scanline));
        jpeg_read_scanlines(&info, &row, 1);
    }
    jpeg_finish_decompress(&info);
    jpeg_destroy_decompress(&info);
    return true;
}

bool ReadSizeOfPng(std::FILE* file, Picture& size) {
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_stdio(&image, file)) return false;
    size.width = static_cast<int>(image.width);
    size.height = static_cast<int>(image.height);
    png_image_free(&image);
    return true;
}

bool ReadSizeOfJpeg(std::FILE* file, Picture& size) {
    JpegErrors errors;
    jpeg_decompress_struct info = {};
    info.err = errors.Prepare();
    if (setjmp(errors.back)) {
        jpeg_destroy_decompress(&info);
        return false;
    }
    jpeg_create_decompress(&info);
    jpeg_stdio_src(&info, file);
    jpeg_read_header(&info, TRUE);
    size.width = static_cast<int>(info.image_width);
    size.height = static_cast<int>(info.image_height);
    jpeg_destroy_decompress(&info);
    return true;
}

bool EncodeJpegInto(const Picture& picture, int quality, uint8_t** buffer, unsigned long* size) {
    JpegErrors errors;
    jpeg_compress_struct info = {};
    info.err = errors.Prepare();
    if (setjmp(errors.back)) {
        jpeg_destroy_compress(&info);
        return false;
    }
    jpeg_create_compress(&info);
    jpeg_mem_dest(&info, buffer, size);
    info.image_width = picture.width;
    info.image_height = picture.height;
    info.input_components = 4;
    info.in_color_space = JCS_EXT_RGBX;
    jpeg_set_defaults(&info);
    jpeg_set_quality(&info, quality, TRUE);
    jpeg_start_compress(&info, TRUE);
    while (info.next_scanline < info.image_height) {
        auto* row =
            const_cast<uint8_t*>(picture.At(0, picture.height - 1 - static_cast<int>(info.next_scanline)));
        jpeg_write_scanlines(&info, &row, 1);
    }
    jpeg_finish_compress(&info);
    jpeg_destroy_compress(&info);
    return true;
}

}  // namespace

Picture Halve(const Picture& picture) {
    Picture half(std::max(1, picture.width / 2), std::max(1, picture.height / 2));
    for (int y = 0; y < half.height; y++) {
        const int y0 = y * 2, y1 = std::min(y0 + 1, picture.height - 1);
        for (int x = 0; x < half.width; x++) {
            const int x0 = x * 2, x1 = std::min(x0 + 1, picture.width - 1);
            const uint8_t* sources[] = {picture.At(x0, y0), picture.At(x1, y0), picture.At(x0, y1),
                                        picture.At(x1, y1)};
            int sum[3] = {}, plain[3] = {}, alpha = 0;
            for (const uint8_t* source : sources) {
                for (int i = 0; i < 3; i++) {
                    sum[i] += source[i] * source[3];
                    plain[i] += source[i];
                }
                alpha += source[3];
            }
            uint8_t* pixel = half.At(x, y);
            if (alpha == 4 * 255) {  // most pictures are opaque
                for (int i = 0; i < 3; i++) pixel[i] = static_cast<uint8_t>((plain[i] + 2) / 4);
                pixel[3] = 255;
                continue;
            }
            for (int i = 0; i < 3; i++) {
                pixel[i] = static_cast<uint8_t>(alpha ? (sum[i] + alpha / 2) / alpha : plain[i] / 4);
            }
            pixel[3] = static_cast<uint8_t>((alpha + 2) / 4);
        }
    }
    return half;
}

bool DecodePicture(std::span<const uint8_t> bytes, Picture& picture, int largestSide) {
    if (bytes.size() < 8) return false;
    if (png_sig_cmp(bytes.data(), 0, 8) == 0) return DecodePng(bytes, picture, largestSide);
    if (bytes[0] != 0xff || bytes[1] != 0xd8) return false;
    Picture decoded;
    if (!DecodeJpegInto(bytes, decoded, largestSide)) return false;
    picture = std::move(decoded);
    return true;
}

std::vector<uint8_t> EncodePng(const Picture& picture) {
    if (picture.IsEmpty()) throw ArgumentError("an empty picture cannot be encoded");
    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = picture.width;
    image.height = picture.height;
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> bytes(size);
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, picture.pixels.data(), -picture.width * 4,
                                   nullptr)) {
        throw InvalidOperationError(std::string("the picture cannot be encoded: ") + image.message);
    }
    bytes.resize(size);
    return bytes;
}

std::vector<uint8_t> EncodeJpeg(const Picture& picture, int quality) {
    if (picture.IsEmpty()) throw ArgumentError("an empty picture cannot be encoded");
    uint8_t* buffer = nullptr;
    unsigned long size = 0;
    const bool good = EncodeJpegInto(picture, quality, &buffer, &size);
    std::vector<uint8_t> bytes(buffer, buffer + (good ? size : 0));
    std::free(buffer);
    if (!good) throw InvalidOperationError("the picture cannot be encoded as JPEG");
    return bytes;
}

Picture ReadPictureFile(const std::string& path) {
    const std::optional<Bytes> bytes = ReadFile(path);
    Picture picture;
    if (!bytes || !DecodePicture(*bytes, picture)) {
        throw ResourceNotFoundError("there is no readable PNG or JPEG picture at " + path);
    }
    return picture;
}

Picture ReadPictureSize(const std::string& path) {
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
    Picture size;
    const bool isReadable =
        file && (ReadSizeOfPng(file.get(), size) ||
                 (std::fseek(file.get(), 0, SEEK_SET) == 0 && ReadSizeOfJpeg(file.get(), size)));
    if (!isReadable || !IsSizeAllowed(size.width, size.height, LargestPictureSide))
        throw ResourceNotFoundError("there is no readable PNG or JPEG picture at " + path);
    return size;
}

void WritePictureFile(const std::string& path, const Picture& picture) {
    const auto bytes = path.ends_with(".jpg") ? EncodeJpeg(picture, 90) : EncodePng(picture);
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    if (!file.flush()) throw InvalidOperationError("the picture cannot be written to " + path);
}

}  // namespace Engine
