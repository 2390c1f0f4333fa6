#pragma once

#include "tarnwick/core/CoroutineAsyncBridge.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/ui/Dialog.h"

namespace Vornhelm::Tarnwick {

/// Shows that something takes a while, for as long as it does, and tells the player when it has failed:
///
///     co_await AsyncDialogs::RunWithWaitDialog(shop.BuyAsync(item));
class AsyncDialogs {
  public:
    /// Shows a view of the caller's while the task runs. A failure is passed on.
    static Task<> ShowWhile(Ref<View> view, AnyTask task);

    // --- With the wait dialog ---

    /// A failure is logged and the player is told; then this ends normally, with a default result.
    static Task<> RunWithWaitDialog(AnyTask task);
    template <class T>
        requires(!std::is_void_v<T>)
    static Task<T> RunWithWaitDialog(Task<T> task) {
        co_await RunWithWaitDialog(AnyTask(task));
        co_return task.Error() ? T{} : task.GetResult();
    }
    /// The same for a frame routine.
    static Task<> RunCoroutineWithWaitDialog(Routine routine);
    /// The same with a dialog that the caller has shown, and with a title for the failure.
    static Task<> RunWithWaitDialog(Ref<UI::Dialog> dialog, std::optional<std::string> errorTitle,
                                    AnyTask task);

    /// A failure is passed on, and the player is told nothing.
    template <class T>
    static Task<T> ShowWaitDialogWhile(Task<T> task) {
        co_await ShowWhile(ShowWaitDialog(), task);
        co_return task.GetResult();
    }

    // --- Without any ---

    /// Lets a frame routine run on its own.
    static void RunCoroutine(Routine routine);
    static Routine WaitOneFrame();

  private:
    static Ref<UI::Dialog> ShowWaitDialog();
};

}  // namespace Vornhelm::Tarnwick
