#pragma once

#include <fuzzer/FuzzedDataProvider.h>

#include <vector>

#include "engine/runtime/Bytes.h"

/// Returns one of the messages with some bytes changed, cut off or inserted. Purely random input would hardly
/// ever get past the first check.
inline Engine::Bytes DamagedMessage(const std::vector<Engine::Bytes>& messages, FuzzedDataProvider& data) {
    Engine::Bytes message = messages[data.ConsumeIntegralInRange<size_t>(0, messages.size() - 1)];
    for (int edits = data.ConsumeIntegralInRange(0, 4); edits > 0 && !message.empty(); --edits) {
        const auto place = data.ConsumeIntegralInRange<size_t>(0, message.size() - 1);
        const auto at = message.begin() + std::ptrdiff_t(place);
        switch (data.ConsumeIntegralInRange(0, 3)) {
            case 0:
                message.erase(at, message.end());
                break;
            case 1: {
                const auto bytes =
                    data.ConsumeBytes<std::uint8_t>(data.ConsumeIntegralInRange<size_t>(0, 16));
                message.insert(at, bytes.begin(), bytes.end());
                break;
            }
            default:
                *at = data.ConsumeIntegral<std::uint8_t>();
        }
    }
    return message;
}
