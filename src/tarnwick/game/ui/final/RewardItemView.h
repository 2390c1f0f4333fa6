#pragma once

#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "tarnwick/game/state/RewardMessage.h"
#include "tarnwick/room/RoomPlayer.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

/// Shows what a player has received, and why.
class RewardItemView : public View {
    REFLECTED(RewardItemView, View)

  public:
    void SetPlayer(const RoomPlayer& player);
    void SetKind(RewardMessage::Kind kind);
    // Call one of these.
    void SetCoins(int amount);
    void SetItem(const AssetRef<Sprite>& picture, const std::string& name, const Color& color);

  private:
    Ref<Image> _playerAvatarImage;
    Ref<Label> _playerNameText;
    Ref<SceneObject> _localPlayerIndicator;
    Ref<SceneObject> _levelUpDescription, _goodGameDescription, _dropInGameDescription;

    Ref<Image> _inventoryImage, _colorPanel;
    Ref<Label> _nameText;
    Ref<SceneObject> _currencyPanel;
    Ref<Label> _currencyText;
    Color _coinsColor;
    AssetRef<Sprite> _coinsPack1, _coinsPack2, _coinsPack3;  // up to 10 coins, up to 50, more
};

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
