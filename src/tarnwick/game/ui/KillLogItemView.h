#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Inventory {
class WeaponParameters;
}

namespace Vornhelm::Tarnwick::Game {

/// A kill in one line. Its parts are next to each other, aligned to the right, and the background is as wide
/// as they are.
class KillLogItemView : public View {
    REFLECTED(KillLogItemView, View)

  public:
    void Fill(const RoomPlayer& killer, const RoomPlayer& assistant, const RoomPlayer& victim,
              const Inventory::WeaponParameters& weapon, bool headshot, bool penetrated);
    /// The engine time at which the line was filled.
    double FilledAt() const { return _time; }

  protected:
    void WhenCreated() override { _background = GetComponent<Image>(); }

  private:
    void ShowName(const Ref<Label>& text, const RoomPlayer& player, int letters);
    void PlaceParts();

    Color _ctColor, _trColor;
    AssetRef<Sprite> _currentPlayerSprite, _otherPlayerSprite;  // for kills with and without the local player
    Ref<Label> _killNameText, _assistNameText, _plusText, _deadNameText;
    Ref<Image> _weaponImage, _headShotImage, _penetratedImage;
    int _maxNameSize = 17;  // letters; fewer if the line would not fit into the log

    Ref<Image> _background;
    double _time = 0;
};

}  // namespace Vornhelm::Tarnwick::Game
