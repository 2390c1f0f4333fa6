#include "realtime/codec/Writer.h"

#include "realtime/Player.h"

namespace Realtime {

void Writer::WriteValue(const Value& value, int depth) {
    Write(std::uint8_t(value.Get().index()));
    std::visit(
        [&](const auto& stored) {
            using T = std::remove_cvref_t<decltype(stored)>;
            if constexpr (std::same_as<T, ListRef>) {
                WriteList(*stored, depth + 1);
            } else if constexpr (std::same_as<T, TableRef>) {
                WriteTable(*stored, depth + 1);
            } else if constexpr (std::same_as<T, PlayerRef>) {
                Write(stored->ActorNumber());
            } else if constexpr (requires { *stored.get(); }) {
                Write(*stored);
            } else if constexpr (!std::same_as<T, std::monostate>) {
                Write(stored);
            }
        },
        value.Get());
}

namespace {
void CheckDepth(int depth) {
    if (depth >= Writer::MaxDepth) throw Engine::ArgumentError("values are nested too deeply to be sent");
}
}  // namespace

void Writer::WriteList(const List& values, int depth) {
    CheckDepth(depth);
    WriteLength(values.size());
    for (const Value& value : values) WriteValue(value, depth);
}

void Writer::WriteTable(const Table& table, int depth) {
    CheckDepth(depth);
    WriteLength(table.Count());
    for (const auto& [key, value] : table) {
        WriteKey(key);
        WriteValue(value, depth);
    }
}

void Writer::WriteKey(const Key& key) {
    Write(std::uint8_t(key.Get().index()));
    std::visit([&](const auto& part) { Write(part); }, key.Get());
}

Engine::Bytes Encode(const List& values) {
    Writer writer;
    writer.WriteList(values);
    return writer.Take();
}

Engine::Bytes Encode(const Table& table) {
    Writer writer;
    writer.WriteTable(table);
    return writer.Take();
}

}  // namespace Realtime
