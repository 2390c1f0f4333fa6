#pragma once

#include "engine/scene/Component.h"

namespace Vornhelm::Brannic {

/// Lives as long as the game: the backend client ends with it, and the log of the backend connection goes
/// into the engine's journal.
class BrannicEngineBridge : public Engine::Component {
    REFLECTED(BrannicEngineBridge, Component)

  protected:
    void WhenCreated() override;
    void WhenPaused(bool isPaused) override;
    void WhenDestroyed() override;
};

}  // namespace Vornhelm::Brannic
