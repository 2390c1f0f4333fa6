#pragma once

#include <memory>

#include "engine/runtime/Ref.h"

namespace Engine {

/// An owning reference to an asset: the asset lives as long as anything refers to it. Compares and hashes by
/// identity. May be empty; dereferencing an empty one throws NullReferenceError.
template <class T>
class AssetRef {
  public:
    AssetRef() = default;
    AssetRef(std::nullptr_t) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    AssetRef(std::shared_ptr<U> asset) : _asset(std::move(asset)) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    AssetRef(const AssetRef<U>& other) : _asset(other.Shared()) {}

    explicit operator bool() const { return _asset != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!_asset) ThrowEmptyReference(typeid(T));
        return *_asset;
    }
    T* Get() const { return _asset.get(); }
    const std::shared_ptr<T>& Shared() const { return _asset; }

    /// Returns the same asset as a different type, or an empty reference if it is not of that type.
    template <class U>
    AssetRef<U> As() const {
        return AssetRef<U>(std::dynamic_pointer_cast<U>(_asset));
    }

    template <class U>
    bool operator==(const AssetRef<U>& other) const {
        return _asset == other.Shared();
    }

  private:
    std::shared_ptr<T> _asset;
};

/// Makes a new asset in code.
template <class T, class... Arguments>
AssetRef<T> MakeAsset(Arguments&&... arguments) {
    return AssetRef<T>(std::make_shared<T>(std::forward<Arguments>(arguments)...));
}

}  // namespace Engine

template <class T>
struct std::hash<Engine::AssetRef<T>> {
    size_t operator()(const Engine::AssetRef<T>& ref) const { return std::hash<T*>()(ref.Get()); }
};
