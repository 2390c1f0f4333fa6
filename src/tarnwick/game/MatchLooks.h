#pragma once

#include <atomic>
#include <future>

namespace Engine {
class SceneRenderer;
class World;
}  // namespace Engine

namespace Vornhelm::Tarnwick::Game {

/// What the surfaces of a match look like, as far as a graphics driver cares.
///
/// It finishes a program for each look, and keeps it from one start to the next. In the first match after the
/// first start, all of them together would take longer than everything else on the way into the level, and in
/// the menu each would hold up a frame. So a thread with a graphics device of its own has them finished.
///
/// One for each world, as World::System.
class MatchLooks {
  public:
    explicit MatchLooks(Engine::World& world) : _world(world) {}
    ~MatchLooks();

    /// Begins, when the game starts. Where nothing is drawn, there is nothing to do.
    void Prepare();
    /// What is drawn before holds up its frame.
    bool AreReady() const;

    /// The same at once, for one renderer. Ends early when that is set.
    static void PrepareAll(Engine::SceneRenderer& renderer, const std::atomic<bool>& isEnding = false);

  private:
    const Engine::World& _world;
    std::future<void> _work;
    std::atomic<bool> _isEnding = false;
};

}  // namespace Vornhelm::Tarnwick::Game
