#pragma once

#include "engine/canvas/Toggle.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/Field.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Settings {

/// The settings screen's interface to its tabs.
class SettingsTabInterface {
  public:
    virtual ~SettingsTabInterface() = default;

    /// Called with whether the tab has unsaved changes, whenever that may have changed.
    virtual const Action<bool>& ChangesChanged() const = 0;
    virtual void SetChangesChanged(Action<bool> listener) = 0;

    virtual void Save() = 0;
    /// Resets the controls to the default values. Nothing is stored until the player saves.
    virtual void Revert() = 0;
};

/// The base of the settings tabs: `class AudioSettingsController : public
/// SettingsTabController<AudioSettingsController>`. Each shows the record of a settings store in its
/// controls, writes it back when the player saves, and asks before changes are lost.
template <class T>
class SettingsTabController : public TabController<T>, public SettingsTabInterface {
  public:
    bool HasChanges() const { return _hasChanges; }
    const Action<bool>& ChangesChanged() const override { return _changesChanged; }
    void SetChangesChanged(Action<bool> listener) override { _changesChanged = std::move(listener); }

    void Save() override { StartSave(nullptr); }
    /// Saves, and runs the action once everything is stored. After a failure, tells the player and keeps the
    /// changes.
    void StartSave(Action<> whenSaved) {
        StartSaveRoutine([whenSaved = std::move(whenSaved)](bool isSaved) {
            if (isSaved && whenSaved) whenSaved();
        });
    }

    void RequestClose(Action<bool> answer) override {
        if (!_hasChanges) return answer(true);
        const auto save = std::make_shared<DialogButton>(*LocalizationTerms::Common::Text10());
        const auto leave = std::make_shared<DialogButton>(*LocalizationTerms::Common::Text15());
        Dialogs::Create(LocalizationTerms::Common::Text1(), LocalizationTerms::Common::Text7(),
                        {save, leave, Dialogs::CancelButton()})
            ->ShowWithResult({this, [this, answer, save, leave](const DialogButtonRef& pressed) {
                                  if (pressed == save) return StartSaveRoutine(answer);
                                  answer(pressed == leave);
                              }});
    }

  protected:
    /// Shows the stored settings in the controls.
    virtual void ShowSettings() = 0;
    /// Writes the controls' values into the store.
    virtual Routine SaveRoutine() = 0;

    virtual void SetHasChanges(bool hasChanges) {
        _hasChanges = hasChanges;
        if (_changesChanged) _changesChanged(hasChanges);
    }
    virtual void MarkChanged() { SetHasChanges(true); }

    /// Counts changes of a control as changes of the tab.
    template <class Value>
    void Watch(const Ref<Field<Value>>& field) {
        field->SetValueChangedHandler({this, [this](const Value&) { MarkChanged(); }});
    }
    void Watch(const Ref<Toggle>& toggle) {
        toggle->Changed().Add({this, [this](bool) { MarkChanged(); }});
    }

    void OnOpen() override {
        ShowSettings();
        SetHasChanges(false);
    }
    void OnClose() override {}

  private:
    void StartSaveRoutine(Action<bool> answer) { this->StartRoutine(WaitForSave(std::move(answer))); }

    Routine WaitForSave(Action<bool> answer) {
        const Ref<Dialog> dialog = Dialogs::ShowMessage(LocalizationTerms::Service::WaitTitle(),
                                                        LocalizationTerms::Common::PleaseWait());
        co_yield Wait::Frame();
        bool isSaved = false;
        try {
            co_yield SaveRoutine();
            isSaved = true;
        } catch (...) {
            Log::Of<T>().Error(std::current_exception());
        }
        if (isSaved) SetHasChanges(false);
        dialog->Hide();
        if (!isSaved) {
            Dialogs::ShowAlert(LocalizationTerms::Common::ErrorTitle(),
                               LocalizationTerms::Service::OperationFailed());
        }
        answer(isSaved);
    }

    bool _hasChanges = false;
    Action<bool> _changesChanged;
};

}  // namespace Vornhelm::Tarnwick::Settings
