#include "tarnwick/game/ui/KillLogItemView.h"

#include "engine/scene/Clock.h"
#include "tarnwick/player/PlayerProps.h"
#include "tarnwick/weapons/WeaponParameters.h"

namespace Vornhelm::Tarnwick::Game {

FIELDS(KillLogItemView, _ctColor, _trColor, _currentPlayerSprite, _otherPlayerSprite, _killNameText,
       _assistNameText, _plusText, _deadNameText, _weaponImage, _headShotImage, _penetratedImage,
       _maxNameSize)

namespace {

std::string FirstLetters(std::string_view text, int count) {
    std::string first;
    for (int i = 0; i < count && !text.empty(); i++) AppendCharacter(first, TakeCharacter(text));
    return first;
}

}  // namespace

void KillLogItemView::Fill(const RoomPlayer& killer, const RoomPlayer& assistant, const RoomPlayer& victim,
                           const Inventory::WeaponParameters& weapon, bool headshot, bool penetrated) {
    _plusText->GetObject()->SetActive(killer && assistant);  // the killer is null for the bomb
    _weaponImage->SetSprite(weapon.Sprites().Icon());
    _headShotImage->GetObject()->SetActive(headshot);
    _penetratedImage->GetObject()->SetActive(penetrated);
    const bool takesPart = std::ranges::any_of(std::array{killer, assistant, victim}, [](const auto& player) {
        return player && player->IsLocal();
    });
    _background->SetSprite(takesPart ? _currentPlayerSprite : _otherPlayerSprite);
    _time = Clock::Time();

    // Shorten names with wide letters further: otherwise, the radar would cover the killer's.
    const float availableWidth = GetTransform()->Parent()->AsRectangle()->Width();
    int letters = _maxNameSize;
    do {
        ShowName(_killNameText, killer, letters);
        ShowName(_assistNameText, assistant, letters);
        ShowName(_deadNameText, victim, letters);
        PlaceParts();
    } while (RectangleOf(*this).Width() > availableWidth && --letters > 0);
}

void KillLogItemView::ShowName(const Ref<Label>& text, const RoomPlayer& player, int letters) {
    text->GetObject()->SetActive(player != nullptr);
    if (!player) return;
    text->SetText(FirstLetters(player->Name(), letters));
    text->SetColor(PlayerProps::IsCt(player) ? _ctColor : _trColor);
}

void KillLogItemView::PlaceParts() {
    constexpr float space = 12;
    float width = space;
    const auto place = [&](const Component& part) {
        if (!part.GetObject()->IsActiveSelf()) return;
        RectTransform& rectangle = RectangleOf(part);
        if (const auto label = part.GetComponent<Label>()) rectangle.SetWidth(label->PreferredWidth());
        rectangle.SetAnchoredPosition({-width, 0});
        width += rectangle.Width() + space;
    };
    place(*_deadNameText);
    place(*_headShotImage);
    place(*_penetratedImage);
    place(*_weaponImage);
    place(*_assistNameText);
    place(*_plusText);
    place(*_killNameText);
    RectangleOf(*this).SetWidth(width);
}

}  // namespace Vornhelm::Tarnwick::Game
