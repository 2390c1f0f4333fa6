#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Asset.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// Finds assets under assets/ by path and type. Paths have no extension: "Weapons/M4/M4". The same path
/// returns the same asset until that is unloaded. Paths that lead out of the folder find nothing.
///
/// For a component type, `Load` returns the component inside the template. Its hooks never run; `Copy` makes
/// a live instance.
///
/// See docs/scene-files.md for the format of templates and parameters.
class Assets {
  public:
    /// Returns an empty reference if there is no such asset of that type. Throws AssetError if a text file
    /// has mistakes, naming file, line and field, and other errors if a picture, model or sound is damaged.
    template <class T>
    static auto Load(const std::string& path) {
        if constexpr (std::is_base_of_v<Asset, T>) {
            return AssetRef<T>(std::dynamic_pointer_cast<T>(Load(path, T::StaticType())));
        } else {
            const Ref<SceneObject> root = LoadTemplate(path);
            if constexpr (std::is_same_v<T, SceneObject>) {
                return root;
            } else {
                return root.IsEmpty() ? Ref<T>() : root->template FindInDescendants<T>(true);
            }
        }
    }
    static std::shared_ptr<Asset> Load(const std::string& path, const Type& type);

    /// If the asset's folder is declared `like` another one, returns the corresponding path there.
    static std::optional<std::string> FallbackPath(const std::string& path);

    /// Loads all assets of a type in a folder and its subfolders, sorted by path.
    template <class T>
    static auto LoadAll(const std::string& folder) {
        std::vector<decltype(Load<T>(folder))> found;
        for (const std::string& path : List(folder)) {
            if (auto asset = Load<T>(path)) found.push_back(asset);
        }
        return found;
    }

    /// Returns all loaded assets of a type that are still in memory, sorted by path.
    template <class T>
    static std::vector<AssetRef<T>> InMemory() {
        std::vector<AssetRef<T>> found;
        for (const auto& asset : InMemory(T::StaticType()))
            found.emplace_back(std::dynamic_pointer_cast<T>(asset));
        return found;
    }

    /// Returns the paths of everything in a folder and its subfolders, sorted.
    static std::vector<std::string> List(const std::string& folder);

    /// Returns the names that a parameter file lists under `assets`, in the file's order.
    static std::vector<std::string> NamesIn(const std::string& file);

    /// Loads without holding up the frame: worker threads read pictures and other large files. `asset` is set
    /// when the request is done, and stays empty if there is none. Mistakes are recorded in the journal.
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

    /// Stops keeping the asset in memory for later use. Existing references to it stay valid.
    static void Unload(const std::shared_ptr<Asset>& asset);
    /// Does the same for all unused assets.
    static std::shared_ptr<Operation> UnloadUnused();

    /// The folder that contains the assets, "assets" by default. Setting it forgets everything loaded so far,
    /// except for templates.
    static void SetFolder(std::string folder);
    static const std::string& Folder();

    /// Readers for non-text formats such as pictures, models and sounds. `ending` includes the dot. A reader
    /// returns null if the file cannot provide `type`. It may be called on any thread, so it must not access
    /// anything but the file; Asset::WhenLoaded runs on the main thread.
    using Reader = std::shared_ptr<Asset> (*)(const std::string& file, const Type& type);
    static void AddReader(const std::string& ending, Reader reader);

    /// Readers for files that contain a tree of objects, such as models. A reader creates the objects on the
    /// main thread and returns their root; they become a template.
    using TemplateReader = Ref<SceneObject> (*)(const std::string& file);
    static void AddTemplateReader(const std::string& ending, TemplateReader reader);

  private:
    friend class BackgroundLoading;
    friend class Templates;

    /// Called when a world or a loading attempt drops its templates: parameters may refer to them.
    static void ForgetParameters();
    static void ForgetAttempt(int attempt);
    static std::vector<std::shared_ptr<Asset>> InMemory(const Type& type);
    static Ref<SceneObject> LoadTemplate(const std::string& path);
    static std::shared_ptr<Request> RequestAsset(const std::string& path, const Type& type);
};

}  // namespace Engine
