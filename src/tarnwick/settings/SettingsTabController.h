#pragma once

#include "engine/canvas/Toggle.h"
#include "tarnwick/core/Log.h"
#include "tarnwick/ui/Dialogs.h"
#include "tarnwick/ui/Field.h"
#include "tarnwick/ui/LocalizationTerms.h"
#include "tarnwick/ui/TabController.h"

namespace Vornhelm::Tarnwick::Settings {

/// What the settings screen needs of each of its tabs.
class SettingsTabInterface {
  public:
    virtual ~SettingsTabInterface() = default;

    /// Called with whether the tab holds changes that are not saved, whenever that may have changed.
    virtual const Action<bool>& ChangesChanged() const = 0;
    virtual void SetChangesChanged(Action<bool> listener) = 0;

    virtual void Save() = 0;
    /// Puts the default values into the controls. Nothing is stored before the player saves.
    virtual void Revert() = 0;
};

/// Base of the tabs of the settings: `class AudioSettingsController : public
/// SettingsTabController<AudioSettingsController>`. Each shows a record of a settings store in its controls
/// and writes them back when the player saves; it asks before changes get lost.
template <class T>
class SettingsTabController : public TabController<T>, public SettingsTabInterface {
  public:
    bool HasChanges() const { return _hasChanges; }
    const Action<bool>& ChangesChanged() const override { return _changesChanged; }
    void SetChangesChanged(Action<bool> listener) override { _changesChanged = std::move(listener); }

    void Save() override { StartSave(nullptr); }
    /// The action follows when all is stored. A failure is told to the player, and the changes stay.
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
    /// Puts the stored settings into the controls.
    virtual void ShowSettings() = 0;
    /// Writes what the controls say into the store.
    virtual Routine SaveRoutine() = 0;

    virtual void SetHasChanges(bool hasChanges) {
        _hasChanges = hasChanges;
        if (_changesChanged) _changesChanged(hasChanges);
    }
    virtual void MarkChanged() { SetHasChanges(true); }

    /// The player's changes of these controls are changes of the tab.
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
