#pragma once

#include "engine/scene/Component.h"

namespace Vornhelm::Brannic {

/// Lives as long as the game, and ends the backend client with it. Also writes the log of the backend
/// connection to the engine's journal.
class BrannicEngineBridge : public Engine::Component {
    REFLECTED(BrannicEngineBridge, Component)

  protected:
    void WhenCreated() override;
    void WhenPaused(bool isPaused) override;
    void WhenDestroyed() override;
};

}  // namespace Vornhelm::Brannic
