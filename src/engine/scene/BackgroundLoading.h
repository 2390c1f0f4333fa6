#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Assets.h"

namespace Engine {

/// Loading that does not hold up the frame.
///
/// An attempt runs on the main thread like any other loading, but leaves large files to worker threads. As
/// long as one of them was missing, what the attempt made is thrown away and it is repeated once they have
/// been read. So nothing needs to know beforehand which files an asset or scene will ask for.
class BackgroundLoading {
  public:
    explicit BackgroundLoading(World& world);
    ~BackgroundLoading();

    /// `whenDone` follows the first attempt that lacked nothing, also when it raised an error. That one is
    /// recorded under the name of what was loaded.
    std::shared_ptr<Operation> Add(const std::string& name, std::function<void()> attempt,
                                   std::function<void()> whenDone);

    /// Has workers read files before anybody asks for them. What nobody has loaded goes with the result.
    static std::shared_ptr<Operation> ReadAhead(
        const std::vector<std::pair<Assets::Reader, std::string>>& files);

    // --- For what is loaded ---

    /// What the reader gives; during an attempt null as long as a worker is busy with it. Outside of attempts
    /// it waits for a worker that has begun already.
    static std::shared_ptr<Asset> Read(Assets::Reader reader, const std::string& file, const Type& type);
    /// Grows in an attempt with each file that is missing: what was made in the meantime is not complete.
    static int MissingCount();
    /// A number for each attempt, 0 outside of them.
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
