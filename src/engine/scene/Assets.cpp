#include "engine/scene/Assets.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <map>
#include <thread>

#include "engine/runtime/Journal.h"
#include "engine/runtime/Text.h"
#include "engine/runtime/ThreadPool.h"
#include "engine/scene/ParameterFiles.h"
#include "engine/scene/Templates.h"
#include "engine/scene/World.h"

namespace Engine {
namespace {

/// Requests take at most this much of a frame, in milliseconds, but for one that takes longer by itself.
constexpr double MostRequestTime = 3;

struct KnownAsset {
    std::weak_ptr<Asset> asset;
    std::shared_ptr<Asset> kept;  // until it is unloaded
};

/// A file that a worker thread reads.
struct Job {
    std::atomic<bool> isDone = false;
    std::shared_ptr<Asset> asset;
    std::exception_ptr error;
};

struct Store {
    std::string folder = "assets";
    std::map<std::string, std::vector<KnownAsset>> known;
    std::vector<std::pair<std::string, Assets::Reader>> readers;
    ParameterFiles parameters;

    /// What is being read just now, from the outermost to the innermost.
    std::vector<std::pair<std::string, const Type*>> path;

    /// While a request is worked on, large files are left to worker threads. The attempt is repeated once
    /// they have been read.
    bool leavesFilesToWorkers = false;
    bool waitsForWorkers = false;
    std::map<std::pair<std::string, const Type*>, std::shared_ptr<Job>> jobs;

    const std::thread::id thread = std::this_thread::get_id();
};

Store& TheStore() {
    static Store* const store = new Store;
    if (std::this_thread::get_id() != store->thread) {
        throw InvalidOperationError("assets can be used on the main thread only");
    }
    return *store;
}

/// Paths may be built from what other players sent: none leads out of the folder.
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

std::shared_ptr<Asset> ReadByWorker(Store& store, Assets::Reader reader, const std::string& file,
                                    const Type& type) {
    std::shared_ptr<Job>& job = store.jobs[{file, &type}];
    if (!job) {
        job = std::make_shared<Job>();
        ThreadPool::Queue([job, reader, file, &type] {
            try {
                job->asset = reader(file, type);
            } catch (...) {
                job->error = std::current_exception();
            }
            job->isDone = true;
        });
    }
    if (!job->isDone) {
        store.waitsForWorkers = true;
        return nullptr;
    }
    const std::shared_ptr<Job> done = job;
    store.jobs.erase({file, &type});
    if (done->error) std::rethrow_exception(done->error);
    return done->asset;
}

std::shared_ptr<Asset> ReadAsset(Store& store, const std::string& path, const Type& type) {
    if (auto parameters = store.parameters.Read(path, type)) return parameters;
    for (const auto& [ending, reader] : store.readers) {
        const std::string file = store.folder + "/" + path + ending;
        if (!std::filesystem::exists(file)) continue;
        auto asset =
            store.leavesFilesToWorkers ? ReadByWorker(store, reader, file, type) : reader(file, type);
        if (asset) return asset;
    }
    return nullptr;
}

/// The requests of a world; each frame works on them.
class RequestQueue {
  public:
    explicit RequestQueue(World& world) {
        world.AddWork(World::Stage::Input, [this] { Run(); });
    }

    std::shared_ptr<Assets::Request> Add(const std::string& path, const Type& type) {
        _waiting.push_back({path, &type, std::make_shared<Assets::Request>()});
        return _waiting.back().request;
    }

  private:
    struct Waiting {
        std::string path;
        const Type* type;
        std::shared_ptr<Assets::Request> request;
    };

    void Run() {
        using Clock = std::chrono::steady_clock;
        const auto start = Clock::now();
        std::erase_if(_waiting, [&](const Waiting& waiting) {
            const std::chrono::duration<double, std::milli> passed = Clock::now() - start;
            return passed.count() < MostRequestTime && WorkOn(waiting);
        });
    }

    static bool WorkOn(const Waiting& waiting) {
        Store& store = TheStore();
        store.leavesFilesToWorkers = true;
        store.waitsForWorkers = false;
        std::exception_ptr error;
        try {
            waiting.request->asset = Assets::Load(waiting.path, *waiting.type);
        } catch (...) {
            error = std::current_exception();
        }
        store.leavesFilesToWorkers = false;
        if (std::exchange(store.waitsForWorkers, false)) return false;
        if (error) Journal::Record(error, "loading " + waiting.path);
        waiting.request->isDone = true;
        return true;
    }

    std::vector<Waiting> _waiting;
};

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

    const std::shared_ptr<Asset> asset = ReadAsset(store, path, type);
    if (!asset || store.waitsForWorkers) return nullptr;
    asset->_path = path;
    asset->_name = path.substr(path.rfind('/') + 1);
    asset->WhenLoaded();
    if (store.waitsForWorkers) return nullptr;
    store.known[path].push_back({asset, asset});
    return asset;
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
    for (size_t end = 0; end != folder.npos;) {  // files that stand for this folder, or for one that holds it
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

std::shared_ptr<Assets::Request> Assets::RequestAsset(const std::string& path, const Type& type) {
    return World::Current().System<RequestQueue>().Add(path, type);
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
    for (bool isChanged = true; isChanged;) {  // what one asset used may now be unused as well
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

bool Assets::IsIncomplete() {
    return TheStore().waitsForWorkers;
}

void Assets::ForgetReferences() {
    for (auto& [path, assets] : TheStore().known) {
        std::erase_if(assets, [](const KnownAsset& known) {
            const std::shared_ptr<Asset> asset = known.asset.lock();
            return !asset || !asset->GetType().ReferenceFields().empty();
        });
    }
}

Ref<SceneObject> Assets::LoadTemplate(const std::string& path) {
    Store& store = TheStore();
    if (!IsAssetPath(path)) return nullptr;
    // Templates stay as they are read, so nothing may be missing from them.
    struct AtOnce {
        explicit AtOnce(Store& owner)
            : store(owner),
              leavesFiles(std::exchange(store.leavesFilesToWorkers, false)),
              waits(std::exchange(store.waitsForWorkers, false)) {}
        ~AtOnce() {
            store.leavesFilesToWorkers = leavesFiles;
            store.waitsForWorkers = waits;
        }
        Store& store;
        bool leavesFiles, waits;
    } const atOnce(store);
    return World::Current().System<Templates>().Load(path);
}

}  // namespace Engine
