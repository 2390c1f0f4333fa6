#pragma once

#include "engine/scene/Component.h"

namespace Vornhelm::Brannic {

/// Lives as long as the game, and ends the backend client with it. Writes the client's log to the engine's
/// journal.
class BrannicEngineBridge : public Engine::Component {
    REFLECTED(BrannicEngineBridge, Component)

  protected:
    void WhenCreated() override;
    void WhenPaused(bool isPaused) override;
    void WhenDestroyed() override;
};

}  // namespace Vornhelm::Brannic
