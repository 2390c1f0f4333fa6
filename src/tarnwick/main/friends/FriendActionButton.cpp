#include "tarnwick/main/friends/FriendActionButton.h"

#include <algorithm>

#include "engine/canvas/Button.h"
#include "engine/runtime/Journal.h"
#include "tarnwick/core/ComponentExtensions.h"

namespace Vornhelm::Tarnwick::Main::Friends {

FIELDS(FriendActionButton, _ids, _conditionObject, _conditionStatus, _isConditionTrue)

void FriendActionButton::WhenCreated() {
    const Ref<Button> button = ComponentExtensions::GetRequiredComponent<Button>(Ref(this));
    button->Clicked().Add(this, &FriendActionButton::OnClick);
    _label = GetObject()->FindInDescendants<Label>(true);
}

void FriendActionButton::SetUser(const UserRef& user) {
    _user = user;
    const auto fitting = std::ranges::find_if(
        _ids, [&](FriendActionKind kind) { return FriendActions::CanExecute(kind, user); });
    SetAction(fitting == _ids.end() ? nullptr : &FriendActions::Get(*fitting));
    if (_conditionObject) {
        _conditionObject->SetActive((user->Relationship() == _conditionStatus) == _isConditionTrue);
    }
    if (!Journal::IsEnabled()) return;
    Journal::Info(Format("{0} actions to choose from", _ids.size()));
    Journal::Info(Format("chosen: {0}", _action ? EnumName(_action->Kind()) : "none"));
    Journal::Info(Format("relationship: {0}", user->Relationship()));
}

void FriendActionButton::SetAction(const FriendAction* action) {
    _action = action;
    GetObject()->SetActive(action != nullptr);
    if (action) _label->SetText(action->Title().value_or(""));
}

void FriendActionButton::OnClick() {
    if (_action) FriendActions::Execute(_action->Kind(), _user, _listener);
}

}  // namespace Vornhelm::Tarnwick::Main::Friends
