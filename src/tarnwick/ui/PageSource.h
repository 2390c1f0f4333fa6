#pragma once

#include <vector>

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::UI {

/// Where a list gets its pages from. Of each pair of actions exactly one is called, once, on the main thread:
/// at once or later.
template <class TM>
class PageSource {
  public:
    using Failed = Action<std::exception_ptr>;

    virtual ~PageSource() = default;
    /// How many items there are altogether.
    virtual void GetCount(Action<int> counted, Failed failed) = 0;
    /// Pages count from 0. One with fewer items than asked for is the last.
    virtual void GetPage(int page, int pageSize, Action<const std::vector<TM>&> loaded, Failed failed) = 0;

  protected:
    /// For pages that a task brings. A failure is logged as well.
    static Task<> Answer(Task<std::vector<TM>> page, Action<const std::vector<TM>&> loaded, Failed failed,
                         const Log& log) {
        std::exception_ptr error;
        try {
            loaded(co_await page);
            co_return;
        } catch (...) {
            error = std::current_exception();
        }
        log.Error(error);
        failed(error);
    }
};

}  // namespace Vornhelm::Tarnwick::UI
