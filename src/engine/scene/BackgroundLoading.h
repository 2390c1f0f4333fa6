#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Assets.h"

namespace Engine {

/// Loads assets and scenes without holding up the frame.
///
/// An attempt runs on the main thread like any other loading, but leaves large files to worker threads. If
/// any of them is still missing, the attempt's templates and parameters are discarded, and it is repeated
/// once the files have been read. This way, nothing needs to know in advance which files an asset or scene
/// uses.
class BackgroundLoading {
  public:
    explicit BackgroundLoading(World& world);
    ~BackgroundLoading();

    /// Repeats `attempt` until no file is missing, then calls `whenDone`, even if the last attempt threw.
    /// That error is recorded under `name`.
    std::shared_ptr<Operation> Add(const std::string& name, std::function<void()> attempt,
                                   std::function<void()> whenDone);

    /// Has worker threads read files in advance. Those that nothing loads are freed with the returned
    /// operation.
    static std::shared_ptr<Operation> ReadAhead(
        const std::vector<std::pair<Assets::Reader, std::string>>& files);

    // --- Called while loading ---

    /// Returns the reader's result. During an attempt, returns null until a worker has read the file. Outside
    /// of attempts, waits if a worker has already started on it for ReadAhead.
    static std::shared_ptr<Asset> Read(Assets::Reader reader, const std::string& file, const Type& type);
    /// Counts the files that the current attempt lacks. If it grows, whatever was made since is incomplete.
    static int MissingCount();
    /// Returns the number of the current attempt, 0 outside of attempts.
    static int CurrentAttempt();

  private:
    class Loading;

    void Run();
    bool Attempt(Loading& loading);

    static Loading* current;
    static int currentNumber;

    World& _world;
    int _attempts = 0;
    std::vector<std::shared_ptr<Loading>> _waiting;
};

}  // namespace Engine
