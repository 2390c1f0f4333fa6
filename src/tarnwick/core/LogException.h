#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Takes errors that must not escape where they occur, and throws them on the main thread, one per frame, so
/// that each is recorded separately.
class LogException : public Component {
    REFLECTED(LogException, Component)

  public:
    static Ref<LogException> Instance();
    /// Thread-safe.
    static void Report(std::exception_ptr error);

  protected:
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    static inline Ref<LogException> _instance;
};

}  // namespace Vornhelm::Tarnwick
