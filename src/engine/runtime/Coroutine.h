#pragma once

#include <string_view>
#include <type_traits>

#include "engine/runtime/Object.h"

namespace Engine::Detail {

template <class T>
consteval bool IsLambda() {
    return std::string_view(__PRETTY_FUNCTION__).find("(lambda at ") != std::string_view::npos;
}

/// Receives a coroutine's arguments; for a member function, its object comes first. A component's memory is
/// kept until its coroutines have ended, so that they may destroy the component.
struct CoroutineOwner {
    CoroutineOwner() = default;

    template <class First, class... Rest>
    explicit CoroutineOwner(const First& first, const Rest&...) {
        // A lambda's captures are destroyed with the lambda, usually before the coroutine has ended.
        static_assert(!IsLambda<First>() || std::is_empty_v<First>,
                      "a coroutine cannot be a lambda with captures, nor have one as its first argument: "
                      "replace the captures by parameters, or pass a std::function");
        if constexpr (std::is_base_of_v<Object, First>) owner = MemoryHold(&first);
    }

    MemoryHold owner;
};

}  // namespace Engine::Detail
