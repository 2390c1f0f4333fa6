#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponParameters;
}

namespace Vornhelm::Tarnwick::Game {

/// A kill in one line. Its parts stand side by side, up to its right end, and its back is as wide as they
/// are.
class KillLogItemView : public View {
    REFLECTED(KillLogItemView, View)

  public:
    void Fill(const RoomPlayer& killer, const RoomPlayer& assistant, const RoomPlayer& victim,
              const Inventory::WeaponParameters& weapon, bool headshot, bool penetrated);
    /// When it was filled, in seconds of the game's time.
    double FilledAt() const { return _time; }

  protected:
    void WhenCreated() override { _background = GetComponent<Image>(); }

  private:
    void ShowName(const Ref<Label>& text, const RoomPlayer& player, int letters);
    void PlaceParts();

    Color _ctColor, _trColor;
    AssetRef<Sprite> _currentPlayerSprite, _otherPlayerSprite;  // behind kills with and without this player
    Ref<Label> _killNameText, _assistNameText, _plusText, _deadNameText;
    Ref<Image> _weaponImage, _headShotImage, _penetratedImage;
    int _maxNameSize = 17;  // letters, as long as the line fits into the log

    Ref<Image> _background;
    double _time = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
