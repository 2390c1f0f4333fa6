#include "engine/scene/Layers.h"

#include <array>
#include <string>

#include "engine/runtime/Error.h"

namespace Engine {
namespace {

struct Table {
    std::array<std::string, Layers::Count> names;
    std::array<Layers::Mask, Layers::Count> meets{};
    Layers::Mask defaults = Layers::All;
};

Table& Shared() {
    static Table* const table = new Table;
    return *table;
}

size_t Checked(int layer) {
    if (layer < 0 || layer >= Layers::Count) {
        throw OutOfRangeError("layer " + std::to_string(layer) + " is not between 0 and 31");
    }
    return size_t(layer);
}

}  // namespace

int Layers::Find(std::string_view name) {
    for (size_t i = 0; i < Count; i++) {
        if (!name.empty() && Shared().names[i] == name) return int(i);
    }
    return -1;
}

void Layers::SetName(int layer, std::string_view name) {
    Shared().names[Checked(layer)] = name;
}

bool Layers::CanCollide(int a, int b) {
    return Shared().meets[Checked(a)] & Of(int(Checked(b)));
}

void Layers::SetCanCollide(int a, int b, bool canCollide) {
    for (const auto [from, to] : {std::pair(Checked(a), Checked(b)), std::pair(Checked(b), Checked(a))}) {
        Shared().meets[from] =
            canCollide ? Shared().meets[from] | Of(int(to)) : Shared().meets[from] & ~Of(int(to));
    }
}

Layers::Mask Layers::Default() {
    return Shared().defaults;
}
void Layers::SetDefault(Mask mask) {
    Shared().defaults = mask;
}

}  // namespace Engine
