#include "tarnwick/ui/PopupMenu.h"

#include <algorithm>

#include "engine/canvas/Button.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/system/Device.h"
#include "tarnwick/core/ComponentExtensions.h"
#include "tarnwick/ui/AudioManager.h"
#include "tarnwick/ui/BackKey.h"
#include "tarnwick/ui/UiUtils.h"

namespace Vornhelm::Tarnwick::UI {

FIELDS(PopupItemView, _text, _splitLine)
FIELDS(PopupMenu, _leftArrow, _rightArrow, _itemView)
FIELDS(PopupMenu::BlockerElement)

void PopupItemView::WhenCreated() {
    GetComponent<Button>()->Clicked().Add(Engine::Action<>(this, [this] {
        if (_action) _action();
    }));
}

void PopupMenu::WhenCreated() {
    _homeParent = GetTransform()->Parent();
    _panel = ComponentExtensions::GetRequiredComponent<RectTransform>(Ref(this));
    _itemView->GetObject()->SetActive(false);
    _canvasRect = ComponentExtensions::GetRequiredComponent<RectTransform>(UiUtils::FindCanvas(_panel));
}

void PopupMenu::EachFrame() {
    if (!_blocker) return;
    // An invitation or a banner may have led the player away from the menu's screen.
    if (_homeParent && !_homeParent->GetObject()->IsActive()) return Hide();
    // When a window is resized or a phone is unfolded, the place beside which the menu opened moves.
    if (_canvasRect->Size() != _canvasSize) return Hide();
    if (!BackKey::IsPendingFor(*this)) return;
    BackKey::Consume();
    Hide();
}

void PopupMenu::AddItem(const PopupMenuItemRef& item) {
    if (!item) throw ArgumentNullError("there is no item to add");
    if (_lastItemView) _lastItemView->SplitLine()->SetActive(true);
    const Ref<PopupItemView> view = Copy(_itemView, _itemView->GetTransform()->Parent());
    view->GetObject()->SetName("Item" + Engine::ToText(_items.size()));
    view->SetAction(Action<>(this, [this, item] {
        if (_itemSelected) _itemSelected(item);
        Hide();
        AudioManager::Instance()->PlayClick();
    }));
    view->GetObject()->SetActive(true);
    view->Text()->SetText(item->Text());
    view->SplitLine()->SetActive(false);
    _items.push_back(item);
    _itemViews.push_back(view);
    _lastItemView = view;
    _layoutDirty = true;
}

void PopupMenu::SetItemVisible(const PopupMenuItemRef& item, bool isVisible) {
    const auto found = std::find(_items.begin(), _items.end(), item);
    if (found == _items.end()) throw OutOfRangeError("the item is not in the menu");
    _itemViews[size_t(found - _items.begin())]->SetShown(isVisible);
    _layoutDirty = true;
}

void PopupMenu::ShowAt(Vector2 position, bool preferRight) {
    if (_beforeShow) _beforeShow();
    View::Show();
    if (!_blocker) _blocker = CreateBlocker(_canvasRect);
    _panel->SetParent(_canvasRect, false);
    _panel->SetAsLastSibling();  // in front of the blocker
    if (_layoutDirty) LayoutGroup::Rebuild(*_panel);
    _layoutDirty = false;
    Place(position, preferRight);
}

void PopupMenu::Place(Vector2 position, bool preferRight) {
    const Screen& screen = Device::Current().screen;
    const Vector2 canvas = _canvasSize = _canvasRect->Size(), panel = _panel->Size();
    const float unitsPerPixel = canvas.x / float(screen.width);
    const Vector2 point{position.x * unitsPerPixel, position.y * canvas.y / float(screen.height)};

    Vector2 pivot{0, 0.5f};
    if (point.y + panel.y * 0.5f > canvas.y) {
        pivot.y = 1 - (canvas.y - point.y) / panel.y;
    } else if (point.y - panel.y * 0.5f < 0) {
        pivot.y = point.y / panel.y;
    }

    const float arrow = _leftArrow->Width() * _leftArrow->Pivot().x / unitsPerPixel;  // pixels
    const bool opensLeft = preferRight ? point.x + arrow + panel.x > canvas.x : point.x - arrow - panel.x > 0;
    if (opensLeft) pivot.x = 1;

    _leftArrow->GetObject()->SetActive(!opensLeft);
    _rightArrow->GetObject()->SetActive(opensLeft);
    (opensLeft ? _rightArrow : _leftArrow)->SetAnchors({0, pivot.y}, {0, pivot.y});
    _panel->SetPivot(pivot);
    _panel->SetPosition({opensLeft ? position.x - arrow : position.x + arrow, position.y, 0});
}

void PopupMenu::Hide() {
    View::Hide();
    if (!_blocker) return;
    GetTransform()->SetParent(_homeParent, false);
    Destroy(_blocker);
    _blocker = nullptr;
    if (_hidden) _hidden();
}

Ref<SceneObject> PopupMenu::CreateBlocker(const Ref<RectTransform>& parent) {
    const Ref<SceneObject> blocker = SceneObject::Create("PopupBlocker", parent);
    RectTransform& place = *blocker->GetTransform()->AsRectangle();
    place.SetAnchors({0, 0}, {1, 1});
    place.SetSizeOffset({0, 0});
    place.SetAnchoredPosition({0, 0});
    blocker->AddComponent<Image>()->SetColor({0, 0, 0, 0});
    blocker->AddComponent<BlockerElement>()->SetClicked(
        Action<const PointerEvent&>(this, [this](const PointerEvent&) { Hide(); }));
    return blocker;
}

}  // namespace Vornhelm::Tarnwick::UI
