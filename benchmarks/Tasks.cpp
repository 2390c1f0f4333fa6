#include <cstdlib>
#include <new>

#include "Measure.h"
#include "engine/runtime/Task.h"

namespace {

size_t allocations = 0;

}  // namespace

void* operator new(size_t size) {
    allocations++;
    if (void* const memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

using namespace Engine;

constexpr int Count = 1000;

Task<int> Answer(int number) {
    co_return number;
}

Task<int> AwaitAll() {
    int sum = 0;
    for (int i = 0; i < Count; i++) sum += co_await Answer(i);
    co_return sum;
}

const Measure time("await a completed task", [] {
    return Result{.value = Microseconds([] { (void)AwaitAll(); }) * 1000 / Count, .unit = "ns"};
});

const Measure memory("allocations for a completed task", [] {
    const size_t before = allocations;
    (void)AwaitAll();
    return Result{.value = double(allocations - before - 1) / Count, .unit = "", .limit = 1};
});

}  // namespace
