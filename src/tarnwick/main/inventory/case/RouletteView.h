#pragma once

#include <array>

#include "engine/audio/AudioClip.h"
#include "engine/math/Curve.h"
#include "tarnwick/main/inventory/InventoryItemView.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// A strip of items that runs past while the service decides, then slows down and stops with the won one in
/// the middle. Five tiles are enough: after each one that has passed, the strip jumps back by its width, and
/// the tiles show what follows.
class RouletteView : public View {
    REFLECTED(RouletteView, View)

  public:
    using DefinitionRef = InventoryManager::DefinitionRef;
    using Strip = std::vector<DefinitionRef>;
    static constexpr int CellCount = 5;

    /// Runs until StopAt is called. All strips are of one length, of at least 5.
    void Spin(Strip strip);
    /// What is seen now runs on into the new strip. The routine ends when it stands still.
    Routine StopAt(Strip strip, DefinitionRef won);
    /// Stops at once, and shows nothing.
    void Clear();

    bool IsSpinning() const { return _isSpinning; }
    /// What the middle tile shows; empty for nothing.
    std::string MiddleName() const { return _cells[CellCount / 2]->Name(); }

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    float X() const { return _layoutTransform->AnchoredPosition().x; }
    void SetX(float x) { _layoutTransform->SetAnchoredPosition({x, 0}); }
    /// How far it moves in this frame.
    float NextStep();
    void RefreshCells();
    int Length() const { return int(_strip.size()); }

    /// Moves to the left. Its tiles stand side by side.
    Ref<RectTransform> _layoutTransform;
    Ref<InventoryItemView> _itemTemplate;
    /// How much of the way is left, over the time from 0 to 1: it falls from 1 to 0.
    Curve _speedCurve;
    // Between these it moves. The way between them is one tile with its gap.
    float _startX = 0;
    float _endX = -236;
    /// It slows down from no further than this, so that it does not stop between two tiles.
    float _borderEndX = -220;
    float _cycleMinTime = 5, _cycleMaxTime = 6;  // seconds that it takes to stop
    AssetRef<AudioClip> _cheekClip;

    std::array<Ref<InventoryItemView>, CellCount> _cells;
    Color _defaultPanelColor;
    Strip _strip;
    int _firstIndex = 0;  // what the first tile shows; tiles below 0 stay as they are
    bool _isSpinning = false;
    bool _isWaiting = false;
    float _duration = 0, _elapsed = 0;  // of slowing down
    float _distance = 0, _travelled = 0;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
