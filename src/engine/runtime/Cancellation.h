#pragma once

#include <atomic>
#include <memory>

#include "engine/runtime/Error.h"

namespace Engine {

/// Tells running work that its result is no longer wanted. The default token is never cancelled.
class CancellationToken {
  public:
    CancellationToken() = default;

    bool IsCancelled() const { return _flag && *_flag; }
    void ThrowIfCancelled() const {
        if (IsCancelled()) throw OperationCancelledError("the operation was cancelled");
    }

  private:
    friend class CancellationSource;
    std::shared_ptr<const std::atomic<bool>> _flag;
};

/// Creates tokens and cancels all of them at once. Copies share one state.
class CancellationSource {
  public:
    void Cancel() { *_flag = true; }
    bool IsCancelled() const { return *_flag; }
    CancellationToken Token() const {
        CancellationToken token;
        token._flag = _flag;
        return token;
    }

  private:
    std::shared_ptr<std::atomic<bool>> _flag = std::make_shared<std::atomic<bool>>(false);
};

}  // namespace Engine
