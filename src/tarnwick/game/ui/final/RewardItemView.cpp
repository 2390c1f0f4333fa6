#include "tarnwick/game/ui/final/RewardItemView.h"

#include "tarnwick/game/ui/players/AvatarSupport.h"
#include "tarnwick/ui/LocalizationTerms.h"

namespace Vornhelm::Tarnwick::Game::UI::Final {

FIELDS(RewardItemView, _playerAvatarImage, _playerNameText, _localPlayerIndicator, _levelUpDescription,
       _goodGameDescription, _dropInGameDescription, _inventoryImage, _colorPanel, _nameText, _currencyPanel,
       _currencyText, _coinsColor, _coinsPack1, _coinsPack2, _coinsPack3)

void RewardItemView::SetPlayer(const RoomPlayer& player) {
    _playerNameText->SetText(player->Name());
    _playerAvatarImage->SetSprite(AvatarSupport::GetAvatar(player));
    _localPlayerIndicator->SetActive(player->IsLocal());
}

void RewardItemView::SetKind(RewardMessage::Kind kind) {
    _levelUpDescription->SetActive(kind == RewardMessage::Kind::LevelUp);
    _goodGameDescription->SetActive(kind == RewardMessage::Kind::GoodGame);
    _dropInGameDescription->SetActive(kind == RewardMessage::Kind::DropInGame);
}

void RewardItemView::SetCoins(int amount) {
    _nameText->SetText(Format(LocalizationTerms::Get("Rewards.Coins").value_or("{0}"), amount));
    _colorPanel->SetColor(_coinsColor);
    _currencyText->SetText(Format("+{0}", amount));
    _inventoryImage->SetSprite(amount <= 10 ? _coinsPack1 : amount <= 50 ? _coinsPack2 : _coinsPack3);
    _currencyPanel->SetActive(true);
}

void RewardItemView::SetItem(const AssetRef<Sprite>& picture, const std::string& name, const Color& color) {
    _inventoryImage->SetSprite(picture);
    _nameText->SetText(name);
    _colorPanel->SetColor(color);
    _currencyPanel->SetActive(false);
}

}  // namespace Vornhelm::Tarnwick::Game::UI::Final
