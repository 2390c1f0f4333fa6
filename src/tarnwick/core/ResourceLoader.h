#pragma once

#include "engine/scene/Assets.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

class ResourceNotFoundException : public ErrorKind<ResourceNotFoundException, ResourceNotFoundError> {
  public:
    explicit ResourceNotFoundException(const std::string& what)
        : ErrorKind("there is no asset '" + what + "'") {}
};

/// Finds assets by path, with clear errors for missing ones. T is an asset class, a component class for the
/// first such component in a template, or SceneObject for the template's root.
class ResourceLoader {
  public:
    /// Where LoadSingle looks for the only asset of a type.
    static constexpr const char* SingleFolder = "Settings/Inventory";

    /// Throws ResourceNotFoundException, with the path, if there is none.
    template <class T>
    static auto Load(const std::optional<std::string>& path) {
        auto asset = TryLoad<T>(path);
        if (!asset) throw ResourceNotFoundException(*path);
        return asset;
    }
    /// Returns null if there is none.
    template <class T>
    static auto TryLoad(const std::optional<std::string>& path) {
        CheckPath(path);
        return Assets::Load<T>(*path);
    }
    /// Returns every T in the folder and below it, ordered by path.
    template <class T>
    static std::vector<AssetRef<T>> LoadAll(const std::optional<std::string>& folder) {
        CheckPath(folder);
        return Assets::LoadAll<T>(*folder);
    }
    template <class T>
    static AssetRef<T> LoadSingle() {
        const auto found = LoadAll<T>(SingleFolder);
        if (found.size() != 1) {
            throw ResourceNotFoundException(Format("{0} of type {1}", SingleFolder, NameOf(typeid(T))));
        }
        return found.front();
    }
    template <class T>
    static std::shared_ptr<Assets::Request> LoadAsync(const std::string& path) {
        return Assets::LoadAsync<T>(path);
    }

    template <class T>
    static void Unload(const AssetRef<T>& asset) {
        if (!asset) throw ArgumentNullError("no asset was given to unload");
        Assets::Unload(asset.Shared());
    }
    template <class T>
    static void UnloadIfLoaded(const AssetRef<T>& asset) {
        if (asset) Unload(asset);
    }

  private:
    static void CheckPath(const std::optional<std::string>& path) {
        if (!path) throw ArgumentNullError("no path was given");
    }
};

}  // namespace Vornhelm::Tarnwick
