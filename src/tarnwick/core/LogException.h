#pragma once

#include "tarnwick/core/Engine.h"

namespace Vornhelm::Tarnwick {

/// Takes errors from where they must not escape and raises them again on the main thread, one in a frame, so
/// that each is recorded by itself.
class LogException : public Component {
    REFLECTED(LogException, Component)

  public:
    static Ref<LogException> Instance();
    /// From any thread.
    static void Report(std::exception_ptr error);

  protected:
    void EachFrame() override;
    void WhenDestroyed() override;

  private:
    static inline Ref<LogException> _instance;
};

}  // namespace Vornhelm::Tarnwick
