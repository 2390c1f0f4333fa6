#include "tarnwick/main/play/GameModeDialog.h"

#include "engine/canvas/LayoutGroup.h"
#include "tarnwick/game/GameMode.h"

namespace Vornhelm::Tarnwick::Main::Play {

using Game::GameModes;

FIELDS(GameModeCard, _picture, _name, _description, _button)
FIELDS(GameModeDialog, _closeButton, _card)

void GameModeCard::ShowMode(const std::string& mode) {
    _picture->SetSprite(GameModes::GetPicture(mode));
    _name->SetText(GameModes::GetLocalizedName(mode));
    _description->SetText(GameModes::GetLocalizedDescription(mode));
}

void GameModeDialog::WhenCreated() {
    _closeButton->SetAction({this, &GameModeDialog::Hide});
    for (const std::string& mode : GameModes::Names()) {
        const Ref<GameModeCard> card = Copy(_card, _card->GetTransform()->Parent());
        card->GetObject()->SetName(mode);
        card->GetButton()->Clicked().Add(Engine::Action<>(this, [this, mode] {
            Hide();
            if (_chosen) _chosen(mode);
        }));
        _cards.push_back(card);
    }
    _card->Hide();
}

void GameModeDialog::Show() {
    View::Show();
    for (const Ref<GameModeCard>& card : _cards) card->ShowMode(card->GetObject()->Name());
    Arrange();
}

void GameModeDialog::Arrange() {
    const Ref<Transform> row = _card->GetTransform()->Parent();
    const Ref<GridLayoutGroup> grid = row->GetComponent<GridLayoutGroup>();
    const float pitch = grid->CellSize().x + grid->Spacing().x;
    const float width = pitch * float(_cards.size()) - grid->Spacing().x;
    grid->SetColumns(int(_cards.size()));
    RectangleOf(*grid).SetWidth(width);
    constexpr float margin = 32;
    const float available = RectangleOf(*this).Width() - 2 * margin;
    row->SetLocalScale(Vector3::One * std::min(1.0f, available / width));
}

}  // namespace Vornhelm::Tarnwick::Main::Play
