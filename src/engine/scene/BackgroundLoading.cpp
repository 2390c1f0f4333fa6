#include "engine/scene/BackgroundLoading.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <algorithm>
#include <atomic>
#include <chrono>
#include <map>

#include "engine/runtime/Journal.h"
#include "engine/runtime/ThreadPool.h"
#include "engine/scene/Templates.h"
#include "engine/scene/World.h"

namespace Engine {

namespace {

/// After this much time in a frame, in milliseconds, no further attempt starts.
constexpr double MaxTimePerFrame = 3;

/// A file to be read, usually by a worker thread.
struct FileJob {
    FileJob(Assets::Reader r, const std::string& f, const Type& t) : reader(r), file(f), type(t) {}

    /// Reads the file, unless another thread has already taken the job.
    void Run() {
        if (isTaken.test_and_set()) return;
        try {
            asset = reader(file, type);
        } catch (...) {
            error = std::current_exception();
        }
        isDone = true;
        isDone.notify_all();
    }
    std::shared_ptr<Asset> Result() const {
        if (error) std::rethrow_exception(error);
        return asset;
    }

    const Assets::Reader reader;
    const std::string file;
    const Type& type;
    std::atomic_flag isTaken;
    std::atomic<bool> isDone = false;
    std::shared_ptr<Asset> asset;
    std::exception_ptr error;
};

using FileKey = std::pair<std::string, const Type*>;

/// The jobs by file and type. Those that nothing uses any more have expired.
std::map<FileKey, std::weak_ptr<FileJob>>& Jobs() {
    static auto& jobs = *new std::map<FileKey, std::weak_ptr<FileJob>>;
    return jobs;
}

std::shared_ptr<FileJob> JobFor(Assets::Reader reader, const std::string& file, const Type& type) {
    std::weak_ptr<FileJob>& known = Jobs()[{file, &type}];
    if (auto job = known.lock()) return job;
    const auto job = std::make_shared<FileJob>(reader, file, type);
    known = job;
    ThreadPool::Queue([job] { job->Run(); });
    return job;
}

/// The type to request while the real one is unknown. Readers then return what the file is mostly used as,
/// such as a texture.
const Type& AnyType() {
    return Asset::StaticType();
}
std::shared_ptr<FileJob> FindAhead(const std::string& file) {
    const auto found = Jobs().find({file, &AnyType()});
    return found == Jobs().end() ? nullptr : found->second.lock();
}

class Ahead : public Operation {
  public:
    ~Ahead() override {
        jobs.clear();
#ifdef __GLIBC__
        // The C library keeps freed memory for the thread that used it, and the workers won't need as much
        // again.
        malloc_trim(0);
#endif
    }
    bool IsDone() const override {
        return std::ranges::all_of(jobs, [](const auto& job) { return job->isDone.load(); });
    }
    std::vector<std::shared_ptr<FileJob>> jobs;
};

}  // namespace

class BackgroundLoading::Loading : public Operation {
  public:
    bool IsDone() const override { return isDone; }
    float Progress() const override {
        if (isDone) return 1;
        if (!files.empty()) progress = std::max(progress, float(DoneCount()) / float(files.size() + 1));
        return progress;
    }
    long DoneCount() const {
        return std::count_if(files.begin(), files.end(), [](const auto& job) { return job->isDone.load(); });
    }

    /// Breaks reference cycles: the callbacks may hold whatever holds this object.
    void Drop() { attempt = whenDone = nullptr; }

    std::string name;
    std::function<void()> attempt;
    std::function<void()> whenDone;
    std::vector<std::shared_ptr<FileJob>> files;
    int missing = 0;
    bool isDone = false;
    mutable float progress = 0;  // never decreases, although attempts find more files
};

BackgroundLoading::Loading* BackgroundLoading::current = nullptr;
int BackgroundLoading::currentNumber = 0;

BackgroundLoading::BackgroundLoading(World& world) : _world(world) {
    world.AddWork(World::Stage::Input, [this] { Run(); });
}

BackgroundLoading::~BackgroundLoading() {
    for (const auto& loading : _waiting) loading->Drop();
}

std::shared_ptr<Operation> BackgroundLoading::Add(const std::string& name, std::function<void()> attempt,
                                                  std::function<void()> whenDone) {
    const auto loading = std::make_shared<Loading>();
    loading->name = name;
    loading->attempt = std::move(attempt);
    loading->whenDone = std::move(whenDone);
    _waiting.push_back(loading);
    return loading;
}

void BackgroundLoading::Run() {
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    for (const auto& loading : std::vector(_waiting)) {  // copied: a finished one may request more
        const std::chrono::duration<double, std::milli> passed = Clock::now() - start;
        if (passed.count() > MaxTimePerFrame) break;
        if (Attempt(*loading)) std::erase(_waiting, loading);
    }
}

bool BackgroundLoading::Attempt(Loading& loading) {
    if (loading.DoneCount() < long(loading.files.size())) return false;

    std::exception_ptr error;
    loading.missing = 0;
    current = &loading;
    currentNumber = ++_attempts;
    try {
        loading.attempt();
    } catch (...) {
        error = std::current_exception();
    }
    current = nullptr;
    currentNumber = 0;
    if (loading.missing > 0) {
        _world.System<Templates>().ForgetAttempt(_attempts);
        Assets::ForgetAttempt(_attempts);
        return false;
    }
    if (error) Journal::Record(error, "loading " + loading.name);
    loading.isDone = true;
    Guard("the end of loading " + loading.name, loading.whenDone);
    loading.Drop();
    return true;
}

std::shared_ptr<Operation> BackgroundLoading::ReadAhead(
    const std::vector<std::pair<Assets::Reader, std::string>>& files) {
    const auto ahead = std::make_shared<Ahead>();
    for (const auto& [reader, file] : files) ahead->jobs.push_back(JobFor(reader, file, AnyType()));
    return ahead;
}

std::shared_ptr<Asset> BackgroundLoading::Read(Assets::Reader reader, const std::string& file,
                                               const Type& type) {
    std::shared_ptr<FileJob> job = FindAhead(file);
    if (job && !current) {
        job->Run();
        job->isDone.wait(false);
    }
    const bool isOther = job && job->isDone && job->asset && !job->asset->GetType().IsA(type);
    if (isOther) job = nullptr;
    if (!current) return job ? job->Result() : reader(file, type);
    if (!job) job = JobFor(reader, file, type);
    if (std::count(current->files.begin(), current->files.end(), job) == 0) current->files.push_back(job);
    if (!job->isDone) {
        current->missing++;
        return nullptr;
    }
    return job->Result();
}

int BackgroundLoading::MissingCount() {
    return current ? current->missing : 0;
}
int BackgroundLoading::CurrentAttempt() {
    return currentNumber;
}

}  // namespace Engine
