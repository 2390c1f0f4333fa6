#pragma once

#include "tarnwick/core/CoroutineAsyncBridge.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/ui/Dialog.h"

namespace Vornhelm::Tarnwick {

/// Shows a dialog while a task runs, and tells the player if it fails:
///
///     co_await AsyncDialogs::RunWithWaitDialog(shop.BuyAsync(item));
class AsyncDialogs {
  public:
    /// Shows the caller's view while the task runs. Rethrows the task's error.
    static Task<> ShowWhile(Ref<View> view, AnyTask task);

    // --- With the wait dialog ---

    /// If the task fails, logs the error instead of throwing it, tells the player unless the scene has
    /// changed, and returns a default value.
    static Task<> RunWithWaitDialog(AnyTask task);
    template <class T>
        requires(!std::is_void_v<T>)
    static Task<T> RunWithWaitDialog(Task<T> task) {
        co_await RunWithWaitDialog(AnyTask(task));
        co_return task.Error() ? T{} : task.GetResult();
    }
    /// The same for a frame routine.
    static Task<> RunCoroutineWithWaitDialog(Routine routine);
    /// The same with a dialog that the caller has already shown, and with a title for the error message.
    static Task<> RunWithWaitDialog(Ref<UI::Dialog> dialog, std::optional<std::string> errorTitle,
                                    AnyTask task);

    /// Rethrows the task's error, and does not tell the player.
    template <class T>
    static Task<T> ShowWaitDialogWhile(Task<T> task) {
        co_await ShowWhile(ShowWaitDialog(), task);
        co_return task.GetResult();
    }

    // --- Without a dialog ---

    /// Runs a frame routine in the background.
    static void RunCoroutine(Routine routine);
    static Routine WaitOneFrame();

  private:
    static Ref<UI::Dialog> ShowWaitDialog();
};

}  // namespace Vornhelm::Tarnwick
