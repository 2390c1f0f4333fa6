#include "tarnwick/game/state/GameStateFactory.h"

#include <gtest/gtest.h>

#include "tarnwick/game/state/StateIds.h"

namespace Vornhelm::Tarnwick::Game::State {
namespace {

TEST(GameStateFactoryTest, ChoosesTheNextStateOnlyWhenAsked) {
    bool isPublic = false;
    const GameStateFactory factory =
        GameStateFactory::Create(StateIds::Warmup, [] {
            return StateIds::Running;
        }).Add(StateIds::Running, [] {
              return StateIds::Winners;
          }).Add(StateIds::Running, [&] { return isPublic ? StateIds::LevelUp : StateIds::Stop; });
    EXPECT_EQ(factory.GetNextStateId(StateIds::None), StateIds::Warmup);
    EXPECT_EQ(factory.GetNextStateId(StateIds::Warmup), StateIds::Running);
    EXPECT_EQ(factory.GetNextStateId(StateIds::Running), StateIds::Stop);
    isPublic = true;
    EXPECT_EQ(factory.GetNextStateId(StateIds::Running), StateIds::LevelUp);

    factory.CheckRoute(StateIds::Running);
    EXPECT_THROW(factory.CheckRoute(StateIds::Winners), Engine::InvalidOperationError);
    EXPECT_THROW(factory.GetNextStateId(StateIds::Winners), Engine::KeyNotFoundError);
    EXPECT_THROW(GameStateFactory::Create(StateIds::Warmup, nullptr), Engine::ArgumentNullError);
}

}  // namespace
}  // namespace Vornhelm::Tarnwick::Game::State
