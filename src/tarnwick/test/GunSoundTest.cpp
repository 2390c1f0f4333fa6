#include "engine/audio/AudioSource.h"
#include "engine/input/Input.h"
#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick::Inventory::Gun {

/// Plays the AudioSource on the same object whenever the S key is pressed, to try out sounds in a scene.
class GunSoundTest : public Component {
    REFLECTED(GunSoundTest, Component)

  protected:
    void EachFrame() override {
        if (Input::WasPressed(Key::S)) GetComponent<AudioSource>()->Play();
    }
};
FIELDS(GunSoundTest)

}  // namespace Vornhelm::Tarnwick::Inventory::Gun
