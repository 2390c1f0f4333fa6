#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

namespace Test {

/// Looks at the game with the eyes of another player, or over his shoulder.
class TestCharacaterInspector : public LazySingleton<TestCharacaterInspector> {
    REFLECTED(TestCharacaterInspector, LazySingleton<TestCharacaterInspector>)

  public:
    Ref<Camera> FpsCamera, MainCamera;

    void SetPlayer(const Ref<PlayerController>& player);

    // --- Nothing happens without a player ---

    void ShowThirdPerson();
    void ShowFirstPerson();

  private:
    Ref<PlayerController> _player;
};

}  // namespace Test
}  // namespace Vornhelm::Tarnwick::Player
