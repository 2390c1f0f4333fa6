#include "engine/runtime/Guid.h"

#include <unistd.h>

#include <array>

#include "engine/runtime/Error.h"

namespace Engine {

std::string NewGuid() {
    std::array<unsigned char, 16> bytes;
    if (getentropy(bytes.data(), bytes.size()) != 0) {
        throw InvalidOperationError("the system provides no random numbers");
    }
    bytes[6] = (bytes[6] & 0x0F) | 0x40;  // the version and variant of a random UUID
    bytes[8] = (bytes[8] & 0x3F) | 0x80;

    std::string text;
    text.reserve(36);
    for (size_t i = 0; i < bytes.size(); ++i) {
        if (i == 4 || i == 6 || i == 8 || i == 10) text += '-';
        text += "0123456789abcdef"[bytes[i] >> 4];
        text += "0123456789abcdef"[bytes[i] & 15];
    }
    return text;
}

}  // namespace Engine
