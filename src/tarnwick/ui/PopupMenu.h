#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/PointerEvent.h"
#include "tarnwick/ui/PopupMenuItem.h"
#include "tarnwick/ui/View.h"

namespace Vornhelm::Tarnwick::UI {

/// One line of a popup menu.
class PopupItemView : public View {
    REFLECTED(PopupItemView, View)

  public:
    const Ref<Label>& Text() const { return _text; }
    /// Separates this line from the next.
    const Ref<SceneObject>& SplitLine() const { return _splitLine; }

    const Engine::Action<>& Action() const { return _action; }
    void SetAction(Engine::Action<> action) { _action = std::move(action); }

  protected:
    void WhenCreated() override;

  private:
    Ref<Label> _text;
    Ref<SceneObject> _splitLine;
    Engine::Action<> _action;
};

/// A short list of actions that opens beside whatever the player has touched, on the side that has room. It
/// closes when an action is chosen, when anything else is touched, and with the back key.
class PopupMenu : public View {
    REFLECTED(PopupMenu, View)

  public:
    // --- Items; they cannot be removed ---

    void AddItem(const PopupMenuItemRef& item);
    /// Throws OutOfRangeError if the item was never added.
    void SetItemVisible(const PopupMenuItemRef& item, bool isVisible);
    const std::vector<PopupMenuItemRef>& Items() const { return _items; }

    // --- Opening ---

    /// Opens the menu at a position on the screen, in pixels. Without preferRight, it opens to the left
    /// wherever there is room.
    virtual void ShowAt(Vector2 position, bool preferRight);
    void Hide() override;

    // --- Handlers ---

    const Action<>& BeforeShowHandler() const { return _beforeShow; }
    void SetBeforeShowHandler(Action<> handler) { _beforeShow = std::move(handler); }
    const Action<const PopupMenuItemRef&>& ItemSelectedHandler() const { return _itemSelected; }
    void SetItemSelectedHandler(Action<const PopupMenuItemRef&> handler) {
        _itemSelected = std::move(handler);
    }
    /// Called when an open menu closes.
    const Action<>& HiddenHandler() const { return _hidden; }
    void SetHiddenHandler(Action<> handler) { _hidden = std::move(handler); }

    /// Catches touches outside an open menu.
    class BlockerElement;

  protected:
    /// Overrides call this first.
    void WhenCreated() override;
    void EachFrame() override;
    virtual Ref<SceneObject> CreateBlocker(const Ref<RectTransform>& parent);

  private:
    void Place(Vector2 position, bool preferRight);

    /// Both are beside the panel, but only the one on the side of the touched point is visible.
    Ref<RectTransform> _leftArrow;
    Ref<RectTransform> _rightArrow;
    /// Stays hidden. Its copies become its siblings.
    Ref<PopupItemView> _itemView;

    Ref<RectTransform> _panel;
    Ref<RectTransform> _canvasRect;
    Vector2 _canvasSize;  // when the menu opened
    Ref<Transform> _homeParent;
    bool _layoutDirty = false;
    std::vector<PopupMenuItemRef> _items;
    std::vector<Ref<PopupItemView>> _itemViews;
    Ref<PopupItemView> _lastItemView;
    Ref<SceneObject> _blocker;  // while the menu is open
    Action<> _beforeShow, _hidden;
    Action<const PopupMenuItemRef&> _itemSelected;
};

class PopupMenu::BlockerElement : public Component, public PointerClickListener {
    REFLECTED(BlockerElement, Component)

  public:
    void SetClicked(Action<const PointerEvent&> action) { _clicked = std::move(action); }
    void OnPointerClick(const PointerEvent& event) override {
        if (_clicked) _clicked(event);
    }

  private:
    Action<const PointerEvent&> _clicked;
};

}  // namespace Vornhelm::Tarnwick::UI
