#pragma once

#include <atomic>
#include <future>

namespace Engine {
class SceneRenderer;
class World;
}  // namespace Engine

namespace Vornhelm::Tarnwick::Game {

/// The shader programs for the surfaces of a match, compiled in advance.
///
/// The graphics driver compiles a program for each look, and caches it between starts of the game. In the
/// first match ever, compiling all of them would take longer than everything else on the way into the level,
/// and in the menu each one would stall a frame. So a thread with its own graphics device compiles them.
///
/// There is one instance per world, see World::System.
class MatchShaders {
  public:
    explicit MatchShaders(Engine::World& world) : _world(world) {}
    ~MatchShaders();

    /// Starts compiling; called when the game starts. Does nothing if nothing is drawn.
    void Prepare();
    /// Drawing a look that is not ready yet stalls the frame.
    bool AreReady() const;

    /// Compiles all looks for one renderer before returning. Stops early if `isEnding` is set.
    static void PrepareAll(Engine::SceneRenderer& renderer, const std::atomic<bool>& isEnding = false);

  private:
    const Engine::World& _world;
    std::future<void> _work;
    std::atomic<bool> _isEnding = false;
};

}  // namespace Vornhelm::Tarnwick::Game
