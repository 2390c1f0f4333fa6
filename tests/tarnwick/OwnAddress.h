#pragma once

#include <unistd.h>

#include <string>

/// Returns a local address that no other test process uses, for services whose port is fixed.
inline std::string OwnAddress(int number = 0) {
    const int id = int(getpid()) * 4 + number;
    return "127." + std::to_string(1 + id / 64516 % 254) + "." + std::to_string(id / 254 % 254) + "." +
           std::to_string(1 + id % 254);
}
