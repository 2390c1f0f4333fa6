#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Asset.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// Finds assets below assets/ by path and type. The path has no ending: "Weapons/M4/M4". The same path gives
/// the same asset each time, for as long as anybody uses it.
///
/// Asking for a component type finds the template that carries it: its fields can be read and its layers set,
/// but none of its hooks ever runs; `Copy` brings it to life.
class Assets {
  public:
    /// Empty when there is none of that type. A file with mistakes raises an error that names file, line and
    /// field.
    template <class T>
    static auto Load(const std::string& path) {
        if constexpr (std::is_base_of_v<Asset, T>) {
            return AssetRef<T>(std::dynamic_pointer_cast<T>(LoadAsset(path, T::StaticType())));
        } else {
            const Ref<SceneObject> root = LoadTemplate(path);
            if constexpr (std::is_same_v<T, SceneObject>) {
                return root;
            } else {
                return root.IsEmpty() ? Ref<T>() : root->template FindInDescendants<T>(true);
            }
        }
    }

    /// All assets of a type in a folder and below it, in the order of their paths.
    template <class T>
    static std::vector<AssetRef<T>> LoadAll(const std::string& folder) {
        std::vector<AssetRef<T>> found;
        for (const std::string& path : List(folder)) {
            if (auto asset = std::dynamic_pointer_cast<T>(LoadAsset(path, T::StaticType())))
                found.emplace_back(asset);
        }
        return found;
    }

    /// The paths of everything in a folder and below it, sorted.
    static std::vector<std::string> List(const std::string& folder);

    /// Loads outside of the frame; `asset` is set once it is done, and stays empty when there is none.
    class Request : public Operation {
      public:
        bool IsDone() const override { return isDone; }
        bool isDone = false;
        std::shared_ptr<Asset> asset;
    };
    template <class T>
    static std::shared_ptr<Request> LoadAsync(const std::string& path) {
        return RequestAsset(path, T::StaticType());
    }

    /// A hint. Every reference to the asset stays usable.
    static void Unload(const std::shared_ptr<Asset>& asset);
    /// Forgets what nobody uses any more.
    static std::shared_ptr<Operation> UnloadUnused();

    /// The folder that holds the assets; the program sets it at its start.
    static void SetFolder(std::string folder);
    static const std::string& Folder();

    /// Files that are no text are read by whoever knows their format: a picture, a model, a sound.
    /// `ending` with its dot. The reader returns null when `type` is none that the file can give.
    using Reader = std::shared_ptr<Asset> (*)(const std::string& file, const Type& type);
    static void AddReader(const std::string& ending, Reader reader);

  private:
    static std::shared_ptr<Asset> LoadAsset(const std::string& path, const Type& type);
    static Ref<SceneObject> LoadTemplate(const std::string& path);
    static std::shared_ptr<Request> RequestAsset(const std::string& path, const Type& type);
};

}  // namespace Engine
