#pragma once

#include <vector>

#include "tarnwick/core/Engine.h"
#include "tarnwick/core/Log.h"

namespace Vornhelm::Tarnwick::UI {

/// The source of a list's pages. Each request calls one of its two actions on the main thread, immediately or
/// later.
template <class TM>
class PageSource {
  public:
    using Failed = Action<std::exception_ptr>;

    virtual ~PageSource() = default;
    /// Gets the total number of items, or 0 if it is unknown.
    virtual void GetCount(Action<int> counted, Failed failed) = 0;
    /// Gets a page, counted from 0. A page with fewer items than requested is the last one.
    virtual void GetPage(int page, int pageSize, Action<const std::vector<TM>&> loaded, Failed failed) = 0;

  protected:
    /// Answers with the page that a task loads, or with its failure, which is also logged. An error that
    /// `loaded` throws counts as a failure.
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
