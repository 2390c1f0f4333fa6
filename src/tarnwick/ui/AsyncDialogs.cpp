#include "tarnwick/ui/AsyncDialogs.h"

#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick {
namespace {

/// Waits until the task has ended, even with an error, and returns that error, or null.
Task<std::exception_ptr> ErrorOf(AnyTask task) {
    try {
        co_await WhenAll({task});
    } catch (...) {
        // WhenAll throws an AggregateError. The task's own error is returned below.
    }
    co_return task.Error();
}

}  // namespace

Ref<Dialog> AsyncDialogs::ShowWaitDialog() {
    const Ref<Dialog> dialog =
        Dialogs::Create(LocalizationTerms::Service::WaitTitle(), LocalizationTerms::Common::PleaseWait(), {});
    dialog->SetBackgroundVisible(false);
    dialog->Show();
    return dialog;
}

Task<> AsyncDialogs::ShowWhile(Ref<View> view, AnyTask task) {
    view->Show();
    const std::exception_ptr error = co_await ErrorOf(task);
    if (view) view->Hide();  // it may have been destroyed with its scene
    if (error) std::rethrow_exception(error);
}

Task<> AsyncDialogs::RunWithWaitDialog(AnyTask task) {
    return RunWithWaitDialog(ShowWaitDialog(), LocalizationTerms::Common::ErrorTitle(), task);
}

Task<> AsyncDialogs::RunWithWaitDialog(Ref<Dialog> dialog, std::optional<std::string> errorTitle,
                                       AnyTask task) {
    const std::exception_ptr error = co_await ErrorOf(task);
    if (error) Log::Of<AsyncDialogs>().Error(error);
    // If the scene has changed, the player no longer knows what this is about, and may be in a fight.
    if (!dialog) co_return;
    dialog->Hide();
    if (error) Dialogs::ShowAlert(errorTitle, LocalizationTerms::Service::OperationFailed());
}

namespace {

Task<> RunRoutine(Routine routine) {
    co_await routine;
}

}  // namespace

Task<> AsyncDialogs::RunCoroutineWithWaitDialog(Routine routine) {
    return RunWithWaitDialog(AnyTask(RunRoutine(std::move(routine))));
}

void AsyncDialogs::RunCoroutine(Routine routine) {
    Detach(RunRoutine(std::move(routine)));
}

Routine AsyncDialogs::WaitOneFrame() {
    co_yield Wait::Frame();
}

}  // namespace Vornhelm::Tarnwick
