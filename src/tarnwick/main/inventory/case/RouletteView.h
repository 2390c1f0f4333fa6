#pragma once

#include <array>

#include "engine/audio/AudioClip.h"
#include "engine/math/Curve.h"
#include "tarnwick/main/inventory/InventoryItemView.h"

namespace Vornhelm::Tarnwick::Main::Inventory {

/// A strip of items that moves past while the service decides, then slows down and stops with the won item in
/// the middle. Five tiles are enough: whenever one has passed, the strip jumps back by one tile, and each
/// tile shows the next item.
class RouletteView : public View {
    REFLECTED(RouletteView, View)

  public:
    using DefinitionRef = InventoryManager::DefinitionRef;
    using Strip = std::vector<DefinitionRef>;
    static constexpr int CellCount = 5;

    /// Moves the strip until StopAt is called. All strips must have the same length, at least 5.
    void Spin(Strip strip);
    /// Slows down while the new strip follows the visible items. The routine ends when the strip has stopped.
    Routine StopAt(Strip strip, DefinitionRef won);
    /// Stops at once, and empties all tiles.
    void Clear();

    bool IsSpinning() const { return _isSpinning; }
    /// Returns the name of the item on the middle tile, or an empty text if there is none.
    std::string MiddleName() const { return _cells[CellCount / 2]->Name(); }

  protected:
    void WhenCreated() override;
    void EachFrame() override;

  private:
    float X() const { return _layoutTransform->AnchoredPosition().x; }
    void SetX(float x) { _layoutTransform->SetAnchoredPosition({x, 0}); }
    /// Returns how far the strip moves in this frame.
    float NextStep();
    void RefreshCells();
    int Length() const { return int(_strip.size()); }

    /// The row of tiles, which moves to the left.
    Ref<RectTransform> _layoutTransform;
    Ref<InventoryItemView> _itemTemplate;
    /// The remaining share of the distance, from 1 down to 0, over the time from 0 to 1.
    Curve _speedCurve;
    // The row moves between these positions, which are one tile and its gap apart.
    float _startX = 0;
    float _endX = -236;
    /// The row stops at the position where it began to slow down. Further left than this, the marker would
    /// point between two tiles.
    float _borderEndX = -220;
    float _cycleMinTime = 5, _cycleMaxTime = 6;  // seconds that it takes to stop
    AssetRef<AudioClip> _cheekClip;

    std::array<Ref<InventoryItemView>, CellCount> _cells;
    Color _defaultPanelColor;
    Strip _strip;
    int _firstIndex = 0;  // the item on the first tile; tiles with a negative index stay as they are
    bool _isSpinning = false;
    bool _isWaiting = false;
    float _duration = 0, _elapsed = 0;  // seconds of slowing down
    float _distance = 0, _travelled = 0;
};

}  // namespace Vornhelm::Tarnwick::Main::Inventory
