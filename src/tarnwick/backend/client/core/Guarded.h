#pragma once

#include <mutex>
#include <utility>

namespace Vornhelm::Brannic {

/// A value that several threads read and change. Get returns a copy.
template <class T>
class Guarded {
  public:
    Guarded() = default;
    Guarded(T value) : _value(std::move(value)) {}
    Guarded(const Guarded& other) : _value(other.Get()) {}
    Guarded& operator=(const Guarded& other) {
        Set(other.Get());
        return *this;
    }

    T Get() const {
        std::lock_guard lock(_mutex);
        return _value;
    }
    void Set(T value) {
        std::lock_guard lock(_mutex);
        std::swap(_value, value);
    }
    /// Passes the value itself, for when a copy would be expensive. Returns what the function returns.
    template <class Function>
    auto Read(Function function) const {
        std::lock_guard lock(_mutex);
        return function(_value);
    }
    /// Passes the value itself, for changes that depend on it. Returns what the function returns.
    template <class Function>
    decltype(auto) Change(Function function) {
        std::lock_guard lock(_mutex);
        return function(_value);
    }

  private:
    mutable std::mutex _mutex;
    T _value{};
};

}  // namespace Vornhelm::Brannic
