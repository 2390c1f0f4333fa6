#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Asset.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

/// Finds assets below assets/ by path and type. The path has no ending: "Weapons/M4/M4". The same path gives
/// the same asset each time. Paths that would leave the folder name nothing.
///
/// Asking for a component type finds the template that carries it: its fields can be read and its layers set,
/// but none of its hooks ever runs; `Copy` brings it to life.
///
/// docs/scene-files.md says how templates and parameters are written.
class Assets {
  public:
    /// Empty when there is none of that type. A file with mistakes raises an AssetError that names file, line
    /// and field.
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

    /// The path from which something is taken that its own folder lacks, if that one is `like` another.
    static std::optional<std::string> Elsewhere(const std::string& path);

    /// All of a type in a folder and below it, in the order of their paths.
    template <class T>
    static auto LoadAll(const std::string& folder) {
        std::vector<decltype(Load<T>(folder))> found;
        for (const std::string& path : List(folder)) {
            if (auto asset = Load<T>(path)) found.push_back(asset);
        }
        return found;
    }

    /// All of a type that were loaded and are still in memory, in the order of their paths.
    template <class T>
    static std::vector<AssetRef<T>> InMemory() {
        std::vector<AssetRef<T>> found;
        for (const auto& asset : InMemory(T::StaticType()))
            found.emplace_back(std::dynamic_pointer_cast<T>(asset));
        return found;
    }

    /// The paths of everything in a folder and below it, sorted.
    static std::vector<std::string> List(const std::string& folder);

    /// The names in a file that stands for a folder, as they follow each other there.
    static std::vector<std::string> NamesIn(const std::string& file);

    /// Loads without holding up the frame: pictures and other large files are read by worker threads. `asset`
    /// is set once it is done, and stays empty when there is none. Mistakes are recorded.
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

    /// A hint: nothing is kept for later use any more. Every reference to the asset stays usable.
    static void Unload(const std::shared_ptr<Asset>& asset);
    /// The same for all assets that nobody uses.
    static std::shared_ptr<Operation> UnloadUnused();

    /// The folder that holds the assets, "assets" at first. Setting it forgets what was loaded.
    static void SetFolder(std::string folder);
    static const std::string& Folder();

    /// Files that are no text are read by whoever knows their format: a picture, a model, a sound.
    /// `ending` with its dot. The reader returns null when `type` is none that the file can give. It may be
    /// called on any thread, so it looks at nothing but the file; Asset::WhenLoaded runs on the main thread.
    using Reader = std::shared_ptr<Asset> (*)(const std::string& file, const Type& type);
    static void AddReader(const std::string& ending, Reader reader);

    /// The same for files that hold a tree of objects, such as models. The reader makes the objects and
    /// returns their root; they become a template.
    using TemplateReader = Ref<SceneObject> (*)(const std::string& file);
    static void AddTemplateReader(const std::string& ending, TemplateReader reader);

  private:
    friend class BackgroundLoading;
    friend class Templates;

    /// Parameters may name templates, which go with their world, or with an attempt to load them.
    static void ForgetParameters();
    static void ForgetAttempt(int attempt);
    static std::vector<std::shared_ptr<Asset>> InMemory(const Type& type);
    static Ref<SceneObject> LoadTemplate(const std::string& path);
    static std::shared_ptr<Request> RequestAsset(const std::string& path, const Type& type);
};

}  // namespace Engine
