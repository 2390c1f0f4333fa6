#pragma once

#include "engine/canvas/Label.h"
#include "engine/system/EchoRequest.h"
#include "tarnwick/settings/region/RegionCatalog.h"
#include "tarnwick/ui/CloseButton.h"

namespace Vornhelm::Tarnwick {

/// A region in the list, with its round-trip time.
class RegionSelectRow : public View {
    REFLECTED(RegionSelectRow, View)

  public:
    const Ref<Label>& RegionNameText() const { return _regionNameText; }
    const Ref<Label>& PingText() const { return _pingText; }
    const Engine::Action<>& ClickAction() const { return _clickAction; }
    void SetClickAction(Engine::Action<> action) { _clickAction = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    void OnClick();

    Ref<Label> _regionNameText;
    Ref<Label> _pingText;
    Engine::Action<> _clickAction;
};

/// Lets the player choose a region. Run `SelectRoutine`; when it has ended, `SelectedRegion` returns the
/// choice.
class RegionSelectDialog : public View {
    REFLECTED(RegionSelectDialog, View)

  public:
    Routine SelectRoutine();
    /// Returns null if the player closed the dialog.
    const RegionRef& SelectedRegion() const { return _selectedRegion; }
    void SetSelectedRegion(RegionRef region) { _selectedRegion = std::move(region); }
    /// Whether the choice is stored in the game settings at once.
    bool SaveSelection() const { return _saveSelection; }
    void SetSaveSelection(bool saves) { _saveSelection = saves; }

    /// Throws NotImplementedError: only SelectRoutine shows the dialog.
    void Show() override;
    void Hide() override;
    void Close();

  protected:
    void WhenCreated() override;

  private:
    void BuildRows();
    void Choose(const RegionRef& region);
    const Color& ColorForPing(int milliseconds) const;
    Routine PingRoutine();
    Routine HideRoutine();

    Ref<RegionSelectRow> _regionSelectRow;
    Color _greenColor, _yellowColor, _redColor;
    Ref<CloseButton> _closeButton;

    OrderedMap<RegionRef, Ref<RegionSelectRow>> _rows;
    Ref<Transform> _canvasTransform;
    bool _decided = false;
    RegionRef _selectedRegion;
    bool _saveSelection = false;
};

}  // namespace Vornhelm::Tarnwick
