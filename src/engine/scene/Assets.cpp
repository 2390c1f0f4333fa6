#include "engine/scene/Assets.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <thread>

#include "engine/runtime/Text.h"
#include "engine/runtime/ThreadPool.h"
#include "engine/scene/AssetParts.h"
#include "engine/scene/BackgroundLoading.h"
#include "engine/scene/ParameterFiles.h"
#include "engine/scene/ReadAhead.h"
#include "engine/scene/Templates.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

struct KnownAsset {
    std::weak_ptr<Asset> asset;
    std::shared_ptr<Asset> kept;  // keeps it alive until it is unloaded
    bool isParameters;            // loaded from a text file
    int attempt;                  // the BackgroundLoading attempt that loaded it
};

struct Store {
    std::string folder = "assets";
    std::map<std::string, std::vector<KnownAsset>> known;
    std::vector<std::pair<std::string, Assets::Reader>> readers;
    ParameterFiles parameters;

    /// The assets being loaded right now, outermost first.
    std::vector<std::pair<std::string, const Type*>> path;

    const std::thread::id thread = std::this_thread::get_id();
};

Store& TheStore() {
    static Store* const store = new Store;
    if (std::this_thread::get_id() != store->thread) {
        throw InvalidOperationError("assets can be used on the main thread only");
    }
    return *store;
}

/// Paths may be built from data that other players sent, so none may lead out of the folder.
bool IsAssetPath(std::string_view path) {
    if (path.empty() || path.find_first_of(std::string_view("\\:\0", 3)) != path.npos) return false;
    for (const std::string& part : Split(path, "/")) {
        if (part.empty() || part.starts_with('.')) return false;
    }
    return true;
}

std::shared_ptr<Asset> FindKnown(Store& store, const std::string& path, const Type& type) {
    const auto found = store.known.find(path);
    if (found == store.known.end()) return nullptr;
    for (KnownAsset& known : found->second) {
        std::shared_ptr<Asset> asset = known.asset.lock();
        if (!asset || !asset->GetType().IsA(type)) continue;
        known.kept = asset;
        return asset;
    }
    return nullptr;
}

std::shared_ptr<Asset> ReadOtherFile(Store& store, const std::string& path, const Type& type) {
    for (const auto& [ending, reader] : store.readers) {
        const std::string file = store.folder + "/" + path + ending;
        if (!std::filesystem::exists(file)) continue;
        if (auto asset = BackgroundLoading::Read(reader, file, type)) return asset;
    }
    return nullptr;
}

/// Forgets the parameter assets that meet the condition.
template <class Condition>
void Forget(Store& store, const Condition& condition) {
    for (auto& [path, assets] : store.known) {
        std::erase_if(assets,
                      [&](const KnownAsset& known) { return known.isParameters && condition(known); });
    }
}

class Done : public Operation {
  public:
    bool IsDone() const override { return true; }
};

}  // namespace

std::shared_ptr<Asset> Assets::Load(const std::string& path, const Type& type) {
    Store& store = TheStore();
    if (!IsAssetPath(path)) return nullptr;
    if (auto known = FindKnown(store, path, type)) return known;

    const std::pair<std::string, const Type*> step(path, &type);
    if (std::find(store.path.begin(), store.path.end(), step) != store.path.end()) {
        throw AssetError("the asset '" + path + "' needs itself");
    }
    struct Step {
        explicit Step(Store& owner, const std::pair<std::string, const Type*>& added) : store(owner) {
            store.path.push_back(added);
        }
        ~Step() { store.path.pop_back(); }
        Store& store;
    } const guard(store, step);

    const int missing = BackgroundLoading::MissingCount();
    std::shared_ptr<Asset> asset = store.parameters.Read(path, type);
    const bool isParameters = asset != nullptr;
    if (!asset) asset = ReadOtherFile(store, path, type);
    if (!asset) asset = AssetParts::Read(path, type);
    if (BackgroundLoading::MissingCount() > missing) return nullptr;
    if (!asset) {
        const std::optional<std::string> other = FallbackPath(path);
        return other ? Load(*other, type) : nullptr;
    }
    asset->_path = path;
    asset->_name = path.substr(path.rfind('/') + 1);
    asset->WhenLoaded();
    if (BackgroundLoading::MissingCount() > missing) return nullptr;
    store.known[path].push_back({asset, asset, isParameters, BackgroundLoading::CurrentAttempt()});
    return asset;
}

std::optional<std::string> Assets::FallbackPath(const std::string& path) {
    return TheStore().parameters.FallbackPath(path);
}

std::vector<std::shared_ptr<Asset>> Assets::InMemory(const Type& type) {
    std::vector<std::shared_ptr<Asset>> found;
    for (const auto& [path, assets] : TheStore().known) {
        for (const KnownAsset& known : assets) {
            if (auto asset = known.asset.lock(); asset && asset->GetType().IsA(type)) found.push_back(asset);
        }
    }
    return found;
}

std::vector<std::string> Assets::List(const std::string& folder) {
    namespace fs = std::filesystem;
    Store& store = TheStore();
    std::vector<std::string> paths;
    if (!IsAssetPath(folder)) return paths;
    const auto add = [&](const std::string& path) {
        if (IsAssetPath(path) && path.starts_with(folder + "/")) paths.push_back(path);
    };
    const auto addFile = [&](const std::string& path) {
        const std::vector<std::string> names = store.parameters.NamesIn(path);
        for (const std::string& name : names) add(path + "/" + name);
        if (names.empty()) add(path);
    };
    for (size_t end = 0; end != folder.npos;) {  // files that list the assets of this folder or a parent
        end = folder.find('/', end + 1);
        addFile(folder.substr(0, end));
    }
    std::error_code missing;
    for (const auto& entry : fs::recursive_directory_iterator(fs::path(store.folder) / folder, missing)) {
        if (!entry.is_regular_file()) continue;
        addFile(entry.path().lexically_relative(store.folder).replace_extension().generic_string());
    }
    std::sort(paths.begin(), paths.end());
    paths.erase(std::unique(paths.begin(), paths.end()), paths.end());
    return paths;
}

std::vector<std::string> Assets::NamesIn(const std::string& file) {
    return TheStore().parameters.NamesIn(file);
}

std::shared_ptr<Assets::Request> Assets::RequestAsset(const std::string& path, const Type& type) {
    const auto request = std::make_shared<Request>();
    World::Current().System<BackgroundLoading>().Add(
        path, [request, path, &type] { request->asset = Load(path, type); },
        [request] { request->isDone = true; });
    return request;
}

void Assets::Unload(const std::shared_ptr<Asset>& asset) {
    if (!asset) return;
    const auto found = TheStore().known.find(asset->Path());
    if (found == TheStore().known.end()) return;
    for (KnownAsset& known : found->second) {
        if (known.kept == asset) known.kept = nullptr;
    }
}

std::shared_ptr<Operation> Assets::UnloadUnused() {
    Store& store = TheStore();
    store.parameters.Forget();
    for (bool isChanged = true; isChanged;) {  // removing one asset may leave others unused
        isChanged = false;
        for (auto& [path, assets] : store.known) {
            isChanged |= std::erase_if(assets, [](const KnownAsset& known) {
                             return known.kept ? known.kept.use_count() == 1 : known.asset.expired();
                         }) > 0;
        }
    }
    return std::make_shared<Done>();
}

void Assets::SetFolder(std::string folder) {
    Store& store = TheStore();
    store.folder = std::move(folder);
    store.known.clear();
    store.parameters.Forget();
}

const std::string& Assets::Folder() {
    return TheStore().folder;
}

void Assets::AddReader(const std::string& ending, Reader reader) {
    TheStore().readers.emplace_back(ending, reader);
}

void Assets::AddTemplateReader(const std::string& ending, TemplateReader reader) {
    Templates::AddReader(ending, reader);
}

void Assets::ForgetParameters() {
    Forget(TheStore(), [](const KnownAsset&) { return true; });
}
void Assets::ForgetAttempt(int attempt) {
    Forget(TheStore(), [&](const KnownAsset& known) { return known.attempt == attempt; });
}

Ref<SceneObject> Assets::LoadTemplate(const std::string& path) {
    TheStore();
    return IsAssetPath(path) ? World::Current().System<Templates>().Load(path) : nullptr;
}

std::shared_ptr<Operation> ReadAhead(const std::vector<std::string>& folders) {
    namespace fs = std::filesystem;
    const Store& store = TheStore();
    std::vector<std::pair<Assets::Reader, std::string>> files;
    for (const std::string& folder : folders) {
        std::error_code missing;
        for (const auto& entry : fs::recursive_directory_iterator(fs::path(store.folder) / folder, missing)) {
            const fs::path path = entry.path().lexically_relative(store.folder).replace_extension();
            if (store.known.contains(path.generic_string())) continue;
            for (const auto& [ending, reader] : store.readers) {
                if (entry.path().extension() == ending) files.emplace_back(reader, entry.path().string());
            }
        }
    }
    return BackgroundLoading::ReadAhead(files);
}

void FetchFromDisk(const std::vector<std::string>& folders) {
    namespace fs = std::filesystem;
    ThreadPool::Queue([folders, all = fs::path(Assets::Folder())] {
        for (const std::string& folder : folders) {
            std::error_code failed;
            for (fs::recursive_directory_iterator entry(all / folder, failed), end; !failed && entry != end;
                 entry.increment(failed)) {
                const int file = open(entry->path().c_str(), O_RDONLY | O_CLOEXEC);
                if (file < 0) continue;
                posix_fadvise(file, 0, 0, POSIX_FADV_WILLNEED);
                close(file);
            }
        }
    });
}

}  // namespace Engine
