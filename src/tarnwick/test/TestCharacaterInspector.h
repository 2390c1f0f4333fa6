#pragma once

#include "engine/drawing/Camera.h"
#include "tarnwick/core/Singleton.h"

namespace Vornhelm::Tarnwick::Player {

class PlayerController;

namespace Test {

/// Shows the game through another player's eyes, or in third person.
class TestCharacaterInspector : public LazySingleton<TestCharacaterInspector> {
    REFLECTED(TestCharacaterInspector, LazySingleton<TestCharacaterInspector>)

  public:
    Ref<Camera> FpsCamera, MainCamera;

    void SetPlayer(const Ref<PlayerController>& player);

    // --- These do nothing without a player ---

    void ShowThirdPerson();
    void ShowFirstPerson();

  private:
    Ref<PlayerController> _player;
};

}  // namespace Test
}  // namespace Vornhelm::Tarnwick::Player
