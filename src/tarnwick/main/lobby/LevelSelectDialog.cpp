#include "tarnwick/main/lobby/LevelSelectDialog.h"

namespace Vornhelm::Tarnwick::Main::Lobby {

FIELDS(LevelSelectDialog, _applyButton, _closeButton, _layout, _itemTemplate)

void LevelSelectDialog::WhenCreated() {
    _applyButton->Clicked().Add(this, &LevelSelectDialog::Apply);
    _closeButton->SetAction({this, &LevelSelectDialog::Hide});
    _itemTemplate->Hide();
}

void LevelSelectDialog::ShowLevels(const std::vector<Level::LevelRef>& levels, const Names& selected,
                                   AppliedHandler handler) {
    if (!handler) throw ArgumentNullError("there is no handler for the selected levels");
    if (!_items.empty() || !_selected.empty()) {
        throw InvalidOperationError("the dialog for the levels is already shown");
    }
    _handler = std::move(handler);
    _selected.insert(selected.begin(), selected.end());

    constexpr int inOneRow = 3;
    if (!_usualColumns) _usualColumns = _layout->Columns();
    _layout->SetColumns(levels.size() == inOneRow ? inOneRow : *_usualColumns);
    for (const Level::LevelRef& level : levels) AddItem(level);
    Show();
}

void LevelSelectDialog::AddItem(const Level::LevelRef& level) {
    const auto item = Copy(_itemTemplate, _layout->GetTransform());
    _items.push_back(item);
    item->Show();
    item->Bind(level, _selected.contains(level->GetName()), [this, name = level->GetName()](bool isTicked) {
        if (isTicked) {
            _selected.insert(name);
        } else {
            _selected.erase(name);
        }
    });
}

void LevelSelectDialog::Apply() {
    _handler(Names(_selected.begin(), _selected.end()));
    Hide();
}

void LevelSelectDialog::Hide() {
    View::Hide();
    for (const Ref<LevelSelectItemView>& item : _items) Destroy(item->GetObject());
    _items.clear();
    _selected.clear();
}

}  // namespace Vornhelm::Tarnwick::Main::Lobby
